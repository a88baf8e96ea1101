-- The panel for the news on the login screen. UI_ServerNotice_Panel is for all other notices.
return (require "parts/Notice") ("UI_ServerNotice2_Panel", true)
