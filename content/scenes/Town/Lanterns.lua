-- The lanterns light up one after the other while "Start" is on, and go out together.
return AnimatorController {States = {
    {Name = "Default", Clip = "Glowing/Dark", Transitions = {{To = "Lighting", If = {"Start"}}}},
    {Name = "Lighting", Clip = "Glowing/Up", Transitions = {{To = "Fading", If = {"Stop"}, IfNot = {"Start"}}}},
    {Name = "Fading", Clip = "Glowing/Down", Transitions = {{To = "Default", AfterEnd = true}}},
}}
