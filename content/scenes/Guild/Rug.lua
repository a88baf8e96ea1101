return require("parts/Furniture").Rug(2.6, {"#ffd23f", "#4f6fb5", "#6f8fc9", "#4f6fb5", "#ffd23f"})
