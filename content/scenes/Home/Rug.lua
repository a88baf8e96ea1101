return require("parts/Furniture").Rug(1.7, {"#d9697a", "#fff3dc", "#e58a8f", "#fff3dc", "#d9697a"})
