-- For a store's reviewers. The name ends in the ReviewUI of resources/ClientConfig.lua.
return (require "parts/Darkness") "UI_Review_FadeInOut_Panel_store"
