-- For a store's reviewers. The name ends in the ReviewUI of resources/ClientConfig.lua.
return (require "parts/Login") "ui_review_login_panel_store"
