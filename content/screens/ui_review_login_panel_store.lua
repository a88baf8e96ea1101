-- The login screen for a store's reviewers. Its name has to end in the ReviewUI of resources/ClientConfig.lua.
return (require "parts/Login") "ui_review_login_panel_store"
