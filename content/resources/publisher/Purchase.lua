-- What something costs, and the ways to pay for it.
local Controls, Account = require "parts/Controls", require "parts/Account"
local Left, Inner, Wide = Account.Left, Account.Inner, Account.Wide

local Icon, Gap, Edge = 120, 10, 40

return Account.Page("Purchase", Image {Color = "#2b3a2c99"}, {
    Controls.Area("Head", {0, 0, Wide, 108}) {
        Controls.Label("Guide", {Left, 22, Inner - 60, 74}, "", 32, {Style = "Bold", BestFit = true, BestFitMin = 18, BestFitMax = 32}),
        Account.Close(),
    },
    Controls.Area("Cost", {0, 108, Wide, 104}) {
        Controls.Frame("Strip", {Left, 0, Inner, 88}, Controls.Shade) {
            Controls.Label("Need", {28, 0, 240, 88}, "", 28),
            -- As high as one line, so that a long price gets smaller before it breaks onto a second line.
            Controls.Label("Price", {268, 15, 364, 58}, "", 40, {
                Style = "Bold", Color = "#3f7a2f", Alignment = "MiddleRight", BestFit = true, BestFitMin = 12, BestFitMax = 40,
            }),
        },
    },
    -- As high as the page leaves room for
    Object "Ways" {
        RectTransform {AnchorMin = {0, 0}, AnchorMax = {1, 1}, AnchoredPosition = {0, (Edge - 212) / 2}, SizeDelta = {-100, -212 - Edge}},
        GridLayoutGroup {
            CellSize = {Icon, Icon}, Spacing = {50, Gap}, Constraint = "FixedColumnCount", ConstraintCount = 4, Alignment = "MiddleCenter",
        },
    },
    -- PayPanelLayout doesn't count a last row that isn't full, so there is room for one more.
    PayPanelLayout {m_itemRectTran = {"Head", "Cost"}, m_gridLayoutGroup = "Ways", m_rectOffset = {Bottom = Icon + Edge}},
}, {"Close"}, 212 + 2 * Icon + Gap + Edge) {
    PurchaseControl {guide1Price = "Price", exitBtn = "Close", payMethodBtnPrefab = "PayMethod", group = "Ways"},
    LauangeChange {payGuide = {"Guide"}, payGuidePrice = {"Need"}},
}
