-- The camera's flight when the player comes to the town for the first time: over all of it, to his door. "Leaving" follows it.
return AnimatorController {States = {
    {Name = "Wait", Transitions = {{To = "Camera_02", If = {"IsPlay"}}}},
    {Name = "Camera_02", Clip = "Flying/Over the town", Transitions = {{To = "Wait", IfNot = {"IsPlay"}}}},
}}
