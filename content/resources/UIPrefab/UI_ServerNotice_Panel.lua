-- Notices that may come before any pack is there: the servers are closed, the client is too old, or there is much to download.
return (require "parts/Notice") "UI_ServerNotice_Panel"
