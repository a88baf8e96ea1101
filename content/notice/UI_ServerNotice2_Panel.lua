-- All other notices.
return (require "parts/Notice") ("UI_ServerNotice2_Panel", true)
