-- The login: the chosen server and the way into the game. Over it come the list of servers, the form for account and password,
-- or the platform's own login. The program switches between them, and finds its parts by the names that stand first here.
local Controls = require "parts/Controls"
local Finger, Ink, Paper, Shade, Green, Sun = Controls.Finger, Controls.Ink, Controls.Paper, Controls.Shade, Controls.Green, Controls.Sun

local screen  -- its name

local function click(method) return {OnClick = {{Target = screen, Method = method}}} end
local function press(name, place, text, look, method) return Controls.Button(name, place, text, look, click(method)) {Controls.Clicks()} end
local function edge() return AutoAdjustAllScreen {Align = "LEFT_AND_RIGHT"} end

-- A server: its state, what it is called, and a brighter look for the chosen one.
local function server(name, place, label, state, mark)
    return Controls.Frame(name, place, Shade) {
        UIServerItem,
        Button {Colors = Controls.States, OnClick = {
            {Target = name, Method = "OnToggleServerItemClick"}, {Target = screen, Method = "OnServerItemButtonClick"},
        }},
        Controls.Clicks(),
        Controls.Whole "Chosen" {
            Active = false, Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Sun, RaycastTarget = false},
        },
        Controls.Picture(state, {18, 21, 48, 48}),
        Controls.Label(label, {82, 0, place[3] - 150, Finger}, "", 30, {Style = "Bold", BestFit = true, BestFitMin = 18, BestFitMax = 30}),
        Controls.Area(mark, {place[3] - 62, 23, 44, 44}) {Active = false, Image {Sprite = "ui/login/Tip", Color = "#e8743b", RaycastTarget = false}},
    }
end

-- A page of the list: the player's own servers, or a group.
local function option(name, words, isOn)
    return Controls.Frame(name, {0, 0, 280, 60}, Shade) {
        UILoginServerOption,
        Toggle {
            Colors = Controls.States, Mark = "Mark", Group = "Options", IsOn = isOn,
            OnValueChanged = {
                {Target = name, Method = "OnServerOptionToggleClick", What = "Nothing"},
                {Target = screen, Method = "DisplayServerList", What = "Nothing"},
            },
        },
        Controls.Whole "Mark" {Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Sun, RaycastTarget = false}},
        Controls.Label("Text_ServerOptionName", {16, 0, 248, 60}, words, 26, {Style = "Bold", Alignment = "MiddleCenter", BestFit = true, BestFitMin = 16, BestFitMax = 26}),
    }
end

local function field(name, top, text, look)
    return Controls.Frame(name, {30, top, 580, Finger}, Shade) {
        InputField {Colors = Controls.States, TextComponent = "Text", Placeholder = "Nothing", CharacterLimit = 64} (look or {}),
        Controls.Label("Text", {24, 0, 532, Finger}, "", 32, {Style = "Bold"}),
        Controls.Label("Nothing", {24, 0, 532, Finger}, text, 30, {Color = Ink .. "80"}),
    }
end

-- Waits on the grass, at its own size.
local function monster(name, x, size, shadow)
    return {
        Object(name .. "'s shadow") {
            RectTransform {AnchoredPosition = {x, -206}, SizeDelta = {shadow, 36}},
            Image {Sprite = "resources/Shapes/Disc", Color = "#2f5a1f50", RaycastTarget = false},
        },
        Object(name) {
            RectTransform {Pivot = {0.5, 0}, AnchoredPosition = {x, -212}, SizeDelta = size},
            Image {Sprite = "ui/login/" .. name, RaycastTarget = false},
        },
    }
end

-- So high above the lower edge; on high screens a little more, within reach of a thumb.
local function low(height, size)
    return RectTransform {AnchorMin = {0.5, 0.12}, AnchorMax = {0.5, 0.12}, Pivot = {0.5, 0}, AnchoredPosition = {0, height - 90}, SizeDelta = size}
end

local bright = {Color = Sun, Edge = "#c98f2b", Caption = Ink}

return function(name)
    screen = name
    return Controls.Whole(name) {
        UI_Login_Panel_Update {
            Text_VersionNumber = "Version", Obj_LogoImg = "Logo picture", Obj_LogoRoot = "Logo place",
            Node_SwitchServer = "Chosen server", Node_SelectServer = "Servers", Node_Login = "Form",
            InputField_Account = "Account", InputField_Password = "Password", Toggle_RemPassword = "Remember",
            Button_SelectServer = "Select", Button_GameEnter = "Enter", Button_ChangeServer = "Change",
            Text_SelectServerName = "Select/Name", Image_SelectServerState = "Select/State",

            Toggle_ServerOption = "Group", ToggleGroup_ServerOptionParent = "Options", Content_OptionScrollView = "Options",
            ScrollView_Option = "Pages", Toggle_MyServerOption = "Mine",
            Grid_ServerContainer = "Servers of the group", Grid_RoleServerContainer = "Servers with roles",
            Button_FixServerItem = "First", Text_FixServerItemName = "First/Text_ServerItemName",
            Image_FixServerItemState = "First/Image_ServerItemState", Image_ServerItemHighlight = "First/Image_Higlight",
            Button_ServerItem = "Server", Text_TitleRecommedServerName = "Title of the first", Text_TitleRoleServerName = "Title of the others",

            Image_LoginBG = "Picture", Button_OpenNotice = "News", Image_OpenNotice = "News",
            Node_Sdk_Login_UI = "Platform", Button_Sdk_Login = "Again", Node_OpenNotice = "News place", Node_ResetCache = "Cache place",
            Obj_BGImg = "Monsters", Img_BGImg0 = "Sproutling", Img_BGImg1 = "Pebblet",
            Obj_PrivacyText = "Privacy", Text_PrivacyText = "Privacy/Words", Toggle_Privacy = "Privacy/Agrees",
        },
        BackKey {Buttons = {"Done", "Close"}},

        -- On high screens, the sky goes on above and the grass below.
        Controls.Whole "Sky" {Image {Color = "#7fb2dd"}, edge()},
        Object "Grass" {RectTransform {AnchorMin = {0, 0}, AnchorMax = {1, 0.5}, SizeDelta = {0, 0}}, Image {Color = "#7dbb50", RaycastTarget = false}, edge()},
        Object "Picture" {
            RectTransform {AnchorMin = {0, 0.5}, AnchorMax = {1, 0.5}, SizeDelta = {40, 4000}},
            Image {PreservesAspect = true, RaycastTarget = false}, edge(),
        },
        Object "Monsters" {
            RectTransform {SizeDelta = {0, 0}},
            Animation {Clips = {"ui/login/Breathe"}, PlaysAutomatically = true},
            monster("Sproutling", -470, {225, 300}, 200), monster("Pebblet", 470, {265, 220}, 250),
        },
        Object "Logo place" {RectTransform {AnchorMin = {0.5, 0.8}, AnchorMax = {0.5, 0.8}, AnchoredPosition = {0, 20}, SizeDelta = {1000, 200}}},
        Object "Logo picture" {
            Active = false, RectTransform {AnchorMin = {0.5, 0.8}, AnchorMax = {0.5, 0.8}, AnchoredPosition = {0, 20}, SizeDelta = {800, 200}},
            Image {PreservesAspect = true, RaycastTarget = false},
        },

        Controls.Whole "Chosen server" {
            Object "Enter place" {
                low(135, {400, 110}), press("Enter", {0, 0, 400, 110}, 1201, bright, "OnServerLoginButtonClick"),
            },
            Object "Select place" {
                low(26, {660, Finger}),
                Controls.Frame("Select", {0, 0, 660, Finger}, "#fffaf0e8") {
                    Button {Colors = Controls.States} (click "OnSwitchServerButtonClick"), Controls.Clicks(),
                    Controls.Picture("State", {20, 21, 48, 48}),
                    Controls.Label("Name", {84, 0, 350, Finger}, "", 32, {Style = "Bold", BestFit = true, BestFitMin = 18, BestFitMax = 32}),
                },
                press("Change", {450, 8, 200, Finger - 20}, 1202, Controls.Quiet, "OnSwitchServerButtonClick"),
            },
            Object "Privacy" {
                low(250, {660, Finger}),
                Controls.Area("Agrees", {0, 0, Finger, Finger}) {
                    BlockingGraphic, Toggle {Colors = Controls.States, TargetGraphic = "Box", Mark = "Mark", IsOn = true},
                    Controls.Frame("Box", {15, 15, 60, 60}, Paper) {Controls.Disc("Mark", {14, 14, 32, 32}, Green)},
                },
                Controls.Area("Words", {Finger, 0, 570, Finger}) {
                    TextPic {FontSize = 26, Color = Ink, Alignment = "MiddleLeft"}, LanguageText {ID = 1213},
                },
            },
        },

        -- Stands high, since a phone's keyboard takes the lower half.
        Object "Form" {
            low(130, {640, 404}),
            Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Paper},
            Shadow {EffectColor = "#1d1a2680", EffectDistance = {0, -8}},
            Controls.Label("Title", {36, 4, 480, 76}, 1205, 34, {Style = "Bold"}),
            field("Account", 78, 1206), field("Password", 182, 1207, {Password = true}),
            Controls.Tick("Remember", {36, 288, 280, Finger}, 1208),
            press("Log in", {330, 288, 280, Finger}, 1205, nil, "OnLoginButtonClick"),
            Controls.Close(590, 42, click "OnBackButtonClick") {Controls.Clicks()},
        },

        Object "Platform" {
            low(135, {460, 110}),
            Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = "#fffaf0d0", RaycastTarget = false},
            Controls.Label("Text", {20, 0, 420, 110}, 1212, 32, {Style = "Bold", Alignment = "MiddleCenter"}),
            press("Again", {0, 0, 460, 110}, 1211, bright, "OnClickLoginRetry"),
        },

        Controls.Corner("News place", 24, press("News", Controls.CornerSize, 1209, Controls.Pale, "OnOpenNotice")),
        Controls.Corner("Cache place", 134, press("Cache", Controls.CornerSize, 1210, Controls.Pale, "OnResetCache")),

        Controls.Whole "Servers" {
            Object "Page" {
                RectTransform {SizeDelta = {1250, 652}},
                Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Paper},
                Shadow {EffectColor = "#1d1a2680", EffectDistance = {0, -8}},
                Controls.Area("Pages", {24, 26, 280, 480}) {
                    BlockingGraphic, RectMask, ScrollRect {Content = "Options", Horizontal = false},
                    Object "Options" {
                        RectTransform {AnchorMin = {0, 1}, AnchorMax = {1, 1}, Pivot = {0, 1}, SizeDelta = {0, 480}},
                        ToggleGroup, GridLayoutGroup {CellSize = {280, 60}, Spacing = {0, 15}},
                        option("Group", "", false) {Active = false},
                        option("Mine", 1203, true),
                    },
                },
                press("Done", {24, 534, 280, Finger}, 1204, nil, "OnBackButtonClick"),

                Controls.Label("Title of the first", {340, 22, 880, 44}, "", 26),
                server("First", {336, 70, 437, Finger}, "Text_ServerItemName", "Image_ServerItemState", "Image_Higlight"),
                Controls.Label("Title of the others", {340, 172, 880, 44}, "", 26),
                Controls.Area("View", {336, 220, 888, 404}) {
                    BlockingGraphic, RectMask, ScrollRect {Content = "Servers with roles", Horizontal = false},
                    Controls.Area("Servers with roles", {0, 0, 888, 404}) {GridLayoutGroup {CellSize = {437, Finger}, Spacing = {14, 14}}},
                },
                Controls.Area("Servers of the group", {336, 220, 888, 404}) {GridLayoutGroup {CellSize = {437, Finger}, Spacing = {14, 14}}},
                -- Copied for each server.
                Object "Templates" {Active = false, server("Server", {0, 0, 437, Finger}, "Text_ServerItemName", "Image_ServerItemState", "Image_Higlight")},
            },
        },

        Object "Version" {
            RectTransform {AnchorMin = {0, 0}, AnchorMax = {0, 0}, Pivot = {0, 0}, AnchoredPosition = {16, 6}, SizeDelta = {600, 32}},
            Text {FontSize = 20, Color = Paper, Alignment = "MiddleLeft", RaycastTarget = false}, Outline {EffectColor = "#3f5a2fc0", EffectDistance = {1, 1}},
            AutoAdjustAllScreen {Align = "LEFT"},
        },
    }
end
