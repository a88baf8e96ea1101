-- The first of the account pages. It shows the account that the phone remembers or, without one, two fields to type into.
local Controls, Account = require "parts/Controls", require "parts/Account"
local Finger, Left, Right, Inner, Half = Controls.Finger, Account.Left, Account.Right, Account.Inner, Account.Half

return Account.Page("SignIn", Image {Color = "#2b3a2c99"}, {
    Account.Field("Account", {Left, 112, Inner, Finger}),
    Account.Field("Password", {Left, 216, Inner, Finger}, {Password = true}),

    Controls.Button("Log in", {Left, 326, Inner, Finger}, ""),
    Controls.Button("Sign up", {Left, 430, Half, Finger}, "", Controls.Quiet),
    Controls.Button("Visit", {Right, 430, Half, Finger}, "", Controls.Quiet),
    Account.Link("Forgotten", {Left, 534, Half, Finger}) {Account.LinkWords("Caption", {0, 0, Half, Finger})},

    -- Pale while the service is signing in the account that the phone remembers
    Controls.Button("Enter", {Left, 326, Inner, Finger}, "", nil, {Colors = {Highlighted = "#dedede", Disabled = "#ffffff80"}}),
    Controls.Button("Switch", {Left, 430, Half, Finger}, "", Controls.Quiet),
    Controls.Button("Bind", {Right, 430, Half, Finger}, "", Controls.Quiet),
    Controls.Label("Not bound", {Left, 534, Half, Finger}, "", 22, {Alignment = "MiddleCenter"}),

    Account.Link("Terms", {Right, 534, Half, Finger}, {OnClick = {{Target = "SignIn", Method = "Clause"}}}) {
        Controls.Label("Approval", {0, 12, Half, 30}, "", 20, {Alignment = "MiddleCenter", BestFit = true, BestFitMin = 12, BestFitMax = 20}),
        Account.LinkWords("Caption", {0, 42, Half, 36}),
    },

    -- The close button in "Signed in" is only there for players who are signed in. Where nobody has to sign in, a script also
    -- shows this one: see lua/Places/Market.lua.
    Controls.Whole "Leave" {Active = false, Account.Close()},
    Controls.Label("Signed in", {Left, 22, Inner, 74}, "", 34, {Style = "Bold", Color = "#3f7a2f", Alignment = "MiddleCenter"}) {
        Account.Close(Left, 22),
    },
    Account.Warning "Warning",
}, {"Signed in/Close", "Leave/Close"}) {
    VantorFramework.LuaBehaviour,
    SignInControl {
        UserInput = "Account", PasswordInput = "Password",
        LoginBtn = "Log in", RegisterBtn = "Sign up", ExitBtn = "Signed in/Close", SwitchBtn = "Switch", EnterBtn = "Enter",
        GuestBtn = "Visit", BindEmailBtn = "Bind", ForgetPasswordBtn = "Forgotten",
        Register = "publisher/SignUp", Guest = "publisher/Guest", BindEmailObj = "publisher/BindEmail",
        AlreadyLoggedIn = "Signed in", Worning = "Warning", BindHint = "Not bound",
    },
    LauangeChange {
        hint = {"Signed in"}, enter = {"Enter/Caption"}, signIn = {"Log in/Caption"}, signOut = {"Switch/Caption"},
        signUp = {"Sign up/Caption"}, userName = {"Account/Nothing"}, password = {"Password/Nothing"}, guest = {"Visit/Caption"},
        guestGuide = {"Not bound"}, forgetPassword = {"Forgotten/Caption"}, bindAndSignIn = {"Bind/Caption"},
        enterText = {"Terms/Approval"}, teamOfService = {"Terms/Caption"},
    },
}
