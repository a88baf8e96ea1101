-- The camera's flight whenever the player comes out of their door. It ends where the camera then follows them from.
return AnimatorController {States = {
    {Name = "Wait", Transitions = {{To = "Camera_03", If = {"IsPlay"}}}},
    {Name = "Camera_03", Clip = "Flying/From the door", Transitions = {{To = "Wait", IfNot = {"IsPlay"}}}},
}}
