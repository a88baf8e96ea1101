-- Makes an account with a name and a password of the player's own.
local Controls, Account = require "parts/Controls", require "parts/Account"
local Finger, Left, Inner = Controls.Finger, Account.Left, Account.Inner

return Account.Page("SignUp", BlockingGraphic, {
    Account.Field("Account", {Left, 112, Inner, Finger}),
    Account.Field("Password", {Left, 216, Inner, Finger}, {Password = true}),
    Controls.Button("Sign up", {Left, 326, Inner, Finger}, ""),
    Account.Link("Terms", {Left, 426, Inner, Finger}) {
        Controls.Label("Caption", {0, 0, Inner, Finger}, "", 24, {Alignment = "MiddleCenter"}),
    },
    Controls.Button("Back", {Left, 530, Inner, Finger}, "", Controls.Quiet),
    Account.Warning "Warning",
}, {"Back"}) {
    VantorFramework.LuaBehaviour,
    Register {
        UserInput = "Account", PasswordInput = "Password", BtnClause = "Terms", BtnBack = "Back", SignUpBtn = "Sign up", Worning = "Warning",
    },
    LauangeChange {
        guide1 = {"Terms/Caption"}, signUp = {"Sign up/Caption"}, userName = {"Account/Nothing"}, password = {"Password/Nothing"},
        backSign = {"Back/Caption"},
    },
}
