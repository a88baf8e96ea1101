-- Takes the place of UI_FadeInOut_Panel for a store's reviewers. Its name has to end in the ReviewUI of resources/ClientConfig.lua.
return (require "parts/Darkness") "UI_Review_FadeInOut_Panel_store"
