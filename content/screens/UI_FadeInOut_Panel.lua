return (require "parts/Darkness") "UI_FadeInOut_Panel"
