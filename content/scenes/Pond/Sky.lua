return Material {Shader = "Sky/Gradient", Properties = {
    {Name = "_TopColor", Vector = "#6d7fb8"}, {Name = "_HorizonColor", Vector = "#ffd3ae"}, {Name = "_BottomColor", Vector = "#e2a58f"},
}}
