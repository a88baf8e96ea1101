-- The news, and all other notices that UI_ServerNotice_Panel doesn't show.
return (require "parts/Notice") ("UI_ServerNotice2_Panel", true)
