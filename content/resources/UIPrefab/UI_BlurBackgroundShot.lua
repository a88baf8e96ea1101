-- The blurred screen behind a panel. What it shows can't be touched.
return Object "UI_BlurBackgroundShot" {
    RectTransform {AnchorMin = {0, 0}, AnchorMax = {1, 1}, SizeDelta = {0, 0}},
    RawImage {Color = "#d8dde8"},
}
