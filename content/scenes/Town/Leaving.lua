-- Each time that the player comes out of his door: back to where the camera follows him from.
return AnimatorController {States = {
    {Name = "Wait", Transitions = {{To = "Camera_03", If = {"IsPlay"}}}},
    {Name = "Camera_03", Clip = "Flying/From the door", Transitions = {{To = "Wait", IfNot = {"IsPlay"}}}},
}}
