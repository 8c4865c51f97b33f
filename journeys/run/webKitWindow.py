#!/usr/bin/python3
"""A window of WebKit for journeys. The one that comes with the driver forgets everything when it ends; this one keeps
what pages store in the folder that it is given. What the user saves goes there as well."""

import sys

import gi

gi.require_version("Gtk", "3.0")
gi.require_version("WebKit2", "4.1")
from gi.repository import Gtk, WebKit2

folder = sys.argv[1]
# Safari has these. screen.orientation stays off: what a device lacks must not keep the application from starting.
features = ["AccessHandle", "FileSystem", "FileSystemWritableStream", "StorageAPI", "StorageAPIEstimate"]
settings = WebKit2.Settings(
    enable_write_console_messages_to_stdout=True,
    user_agent="Mozilla/5.0 (iPhone; CPU iPhone OS 18_5 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko) "
    "Version/18.5 Mobile/15E148 Safari/604.1",
)
known = WebKit2.Settings.get_all_features()
for feature in map(known.get, range(known.get_length())):
    if feature.get_identifier() in features:
        settings.set_feature_enabled(feature, True)

store = WebKit2.WebsiteDataManager(base_data_directory=folder, base_cache_directory=folder)
# Nothing outside this machine is called: no proxy listens there.
nowhere = WebKit2.NetworkProxySettings.new("http://127.0.0.1:9", ["localhost"])
store.set_network_proxy_settings(WebKit2.NetworkProxyMode.CUSTOM, nowhere)
context = WebKit2.WebContext(website_data_manager=store)
context.set_automation_allowed(True)


def open_window(session):
    view = WebKit2.WebView(web_context=context, settings=settings, is_controlled_by_automation=True)
    window = Gtk.Window(default_width=390, default_height=844, decorated=False)
    window.add(view)
    window.show_all()
    return view


def save(download, name):
    download.set_destination(f"file://{folder}/{name}")
    return True


context.connect("automation-started", lambda _, session: session.connect("create-web-view", open_window))
context.connect("download-started", lambda _, download: download.connect("decide-destination", save))
Gtk.main()
