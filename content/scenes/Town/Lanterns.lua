-- The lanterns light up one after the other when "Start" is set. They go out together when "Stop" is set and "Start" isn't.
return AnimatorController {States = {
    {Name = "Default", Clip = "Glowing/Dark", Transitions = {{To = "Lighting", If = {"Start"}}}},
    {Name = "Lighting", Clip = "Glowing/Up", Transitions = {{To = "Fading", If = {"Stop"}, IfNot = {"Start"}}}},
    {Name = "Fading", Clip = "Glowing/Down", Transitions = {{To = "Default", AfterEnd = true}}},
}}
