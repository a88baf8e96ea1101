-- The door closes when "DoorClose" is set and "DoorOpen" isn't.
return AnimatorController {States = {
    {Name = "Default", Clip = "Swinging/Closed", Transitions = {{To = "DoorOpen", If = {"DoorOpen"}}}},
    {Name = "DoorOpen", Clip = "Swinging/Open", Transitions = {{To = "Closing", If = {"DoorClose"}, IfNot = {"DoorOpen"}}}},
    {Name = "Closing", Clip = "Swinging/Shut", Transitions = {{To = "Default", AfterEnd = true}}},
}}
