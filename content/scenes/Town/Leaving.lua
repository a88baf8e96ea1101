-- The camera's flight each time that the player comes out of his door. It ends where the camera then follows him from.
return AnimatorController {States = {
    {Name = "Wait", Transitions = {{To = "Camera_03", If = {"IsPlay"}}}},
    {Name = "Camera_03", Clip = "Flying/From the door", Transitions = {{To = "Wait", IfNot = {"IsPlay"}}}},
}}
