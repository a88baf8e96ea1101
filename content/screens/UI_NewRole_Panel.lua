-- Asks a player who has no role on this server yet for the name of a new one. lua/EnterGame.lua opens it.
return (require "parts/Request") ("UI_NewRole_Panel", {Title = 118, Nothing = 119, Go = 120, Limit = 14})
