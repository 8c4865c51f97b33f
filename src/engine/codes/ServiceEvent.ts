/** Names under which data services tell what has become of a request, in the order in which a service takes its handlers. */
export const ServiceEvent = {
  REQUESTFAILED: 'com.orvane.services.ServiceBase.requestFailed',
  REQUESTSUCCESS: 'com.orvane.services.ServiceBase.requestSuccess',
  RECEIVERESPONSE: 'com.orvane.services.ServiceBase.receiveResponse',
  DATASERVICEFINISHED: 'com.orvane.services.ServiceBase.dataServiceFinished',
} as const
