-- An account, with its name and password, that the publisher's service has made for a player who doesn't want to type one.
local Controls, Account = require "parts/Controls", require "parts/Account"
local Finger, Left, Inner = Controls.Finger, Account.Left, Account.Inner

return Account.Page("Guest", BlockingGraphic, {
    Controls.Label("Notice", {100, 20, Account.Wide - 200, 76}, "", 24, {Alignment = "MiddleCenter"}),
    Controls.Label("Name", {Left, 100, Inner, 34}, "", 22, {Style = "Bold"}),
    Account.Field("Account", {Left, 134, Inner, 76}),
    Controls.Label("Word", {Left, 216, Inner, 34}, "", 22, {Style = "Bold"}),
    Account.Field("Password", {Left, 250, Inner, 76}),
    Controls.Button("Go on", {Left, 350, Inner, Finger}, ""),
    Controls.Button("Return", {Left, 464, Inner, Finger}, "", Controls.Quiet),
    Account.Warning "Warning",
    Controls.Area("Back", {3, 13, Finger, Finger}) {
        BlockingGraphic, Button {Colors = Controls.States, TargetGraphic = "Disc"},
        Controls.Disc("Disc", {13, 13, 64, 64}, Controls.Shade) {
            Controls.Whole "Arrow" {Text {Text = "‹", FontSize = 50, Color = Controls.Ink, Alignment = "MiddleCenter", RaycastTarget = false}},
        },
    },
    Account.Close(),
}, {"Return"}) {
    GuestControl {
        ExitBtn = "Close", BackBtn = "Back", GuestContinueBtn = "Go on", BackToLogin = "Return",
        UserInput = "Account", PasswordInput = "Password", Worning = "Warning",
    },
    LauangeChange {
        backSign = {"Return/Caption"}, guestSign = {"Go on/Caption"}, guestName = {"Name"}, guestPassword = {"Word"}, guestGuide = {"Notice"},
    },
}
