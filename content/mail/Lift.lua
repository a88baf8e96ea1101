return AnimatorController {States = {{Name = "Lift", Clip = "Grow"}}}
