export * from '@/platform/onlineService'
