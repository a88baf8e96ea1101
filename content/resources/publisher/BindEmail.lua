-- Binds an e-mail address to an account: the player has a code sent to the address, and types the code.
local Controls, Account = require "parts/Controls", require "parts/Account"
local Finger, Left, Right, Inner, Half = Controls.Finger, Account.Left, Account.Right, Account.Inner, Account.Half

return Account.Page("BindEmail", BlockingGraphic, {
    Account.Field("Address", {Left, 112, Inner, Finger}),
    Account.Field("Code", {Left, 216, Half, Finger}),
    Controls.Button("Send", {Right, 216, Half, Finger}, "", Controls.Quiet),
    Controls.Button("Bind", {Left, 326, Inner, Finger}, ""),
    Account.Link("Terms", {Left, 426, Inner, Finger}) {Account.LinkWords("Caption", {0, 0, Inner, Finger})},
    Controls.Button("Back", {Left, 530, Inner, Finger}, "", Controls.Quiet),
    Account.Warning "Warning",
    Account.Close(),
}, {"Back"}) {
    VantorFramework.LuaBehaviour,
    BindEmail {
        UserEmail = "Address", CodeInput = "Code", GetCodeBtn = "Send", BindEmailBtn = "Bind", BackBtn = "Back", ExitBtn = "Close",
        UserAgreementBtn = "Terms", TextError = "Warning",
    },
    LauangeChange {
        backSign = {"Back/Caption"}, enterYourEmail = {"Address/Nothing"}, identifyingCode = {"Code/Nothing"}, getCode = {"Send/Caption"},
        bindAndSignIn = {"Bind/Caption"}, teamOfService = {"Terms/Caption"},
    },
}
