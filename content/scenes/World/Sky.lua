return Material {Shader = "Sky/Gradient", Properties = {
    {Name = "_TopColor", Vector = "#6fb9e6"}, {Name = "_HorizonColor", Vector = "#dff3f2"}, {Name = "_BottomColor", Vector = "#55abd1"},
}}
