-- Notices that come before any pack is there: the servers are closed, or the client is too old.
return (require "parts/Notice") "UI_ServerNotice_Panel"
