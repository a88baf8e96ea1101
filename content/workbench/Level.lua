-- A row of the workbench's list, which looks the same for each level.
local Controls = require "parts/Controls"

return Controls.Frame("Level", {0, 0, 236, 72}, Controls.Shade) {
    Controls.Disc("Mark", {18, 20, 32, 32}, Controls.Sun), Controls.Label("Name", {68, 0, 160, 72}, "A level", 24),
}
