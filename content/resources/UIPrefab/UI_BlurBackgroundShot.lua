-- The blurred picture of the screen behind a panel. It also keeps touches off that screen.
return Object "UI_BlurBackgroundShot" {
    RectTransform {AnchorMin = {0, 0}, AnchorMax = {1, 1}, SizeDelta = {0, 0}},
    RawImage {Color = "#d8dde8"},
}
