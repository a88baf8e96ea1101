return Material {Shader = "Sky/Gradient", Properties = {
    {Name = "_TopColor", Vector = "#6aaede"}, {Name = "_HorizonColor", Vector = "#fbeed2"}, {Name = "_BottomColor", Vector = "#74ad54"},
}}
