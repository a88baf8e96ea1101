-- The first time: over the whole town, to the player's door. What follows is Leaving.
return AnimatorController {States = {
    {Name = "Wait", Transitions = {{To = "Camera_02", If = {"IsPlay"}}}},
    {Name = "Camera_02", Clip = "Flying/Over the town", Transitions = {{To = "Wait", IfNot = {"IsPlay"}}}},
}}
