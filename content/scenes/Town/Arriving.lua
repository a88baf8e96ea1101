-- The camera's flight when the player comes to the town for the first time: over the whole town, to the player's door.
-- Then the player comes out, and the flight in Leaving.lua begins.
return AnimatorController {States = {
    {Name = "Wait", Transitions = {{To = "Camera_02", If = {"IsPlay"}}}},
    {Name = "Camera_02", Clip = "Flying/Over the town", Transitions = {{To = "Wait", IfNot = {"IsPlay"}}}},
}}
