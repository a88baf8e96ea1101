return (require "parts/Login") "ui_login_panel"
