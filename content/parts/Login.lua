-- The login screen. It shows one of these at a time: the chosen server with the button "enter", the list of servers, or the platform's own
-- login. The form for account and password opens over the chosen server. UI_Login_Panel_Update switches between them, and its fields name
-- all parts that it needs.
local Controls = require "parts/Controls"
local Finger, Ink, Paper, Shade, Green, Sun = Controls.Finger, Controls.Ink, Controls.Paper, Controls.Shade, Controls.Green, Controls.Sun

local screen  -- the name of the login screen's object

local function click(method, keys) return {OnClick = {{Target = screen, Method = method}}, Navigation = keys} end
local function press(name, place, text, look, method, keys)
    return Controls.Button(name, place, text, look, click(method, keys)) {Controls.Clicks()}
end
-- Keeps arrow keys within the form: they would also lead to what lies around it.
local function within(ways) return Navigation {Mode = "Explicit"} (ways) end
local function edge() return AutoAdjustAllScreen {Align = "LEFT_AND_RIGHT"} end

-- A server in the list: its state and name, a brighter look while it is chosen, and a mark that it is recommended. It is as wide as a cell.
local function server(name, label, state, mark)
    return Object(name) {
        RectTransform {AnchorMin = {0, 1}, AnchorMax = {0.5, 1}, Pivot = {0, 1}, AnchoredPosition = {336, -70}, SizeDelta = {-188, Finger}},
        Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Shade},
        UIServerItem,
        Button {Colors = Controls.States, OnClick = {
            {Target = name, Method = "OnToggleServerItemClick"}, {Target = screen, Method = "OnServerItemButtonClick"},
        }},
        Controls.Clicks(),
        Controls.Whole "Chosen" {
            Active = false, Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Sun, RaycastTarget = false},
        },
        Controls.Picture(state, {18, 21, 48, 48}),
        Object(label) {
            RectTransform {AnchorMin = {0, 0}, AnchorMax = {1, 1}, AnchoredPosition = {7, 0}, SizeDelta = {-150, 0}},
            Text {
                FontSize = 30, Style = "Bold", Color = Ink, Alignment = "MiddleLeft", BestFit = true, BestFitMin = 14, BestFitMax = 30,
                RaycastTarget = false,
            },
        },
        Object(mark) {
            Active = false, RectTransform {AnchorMin = {1, 0.5}, AnchorMax = {1, 0.5}, AnchoredPosition = {-40, 0}, SizeDelta = {44, 44}},
            Image {Sprite = "ui/login/Tip", Color = "#e8743b", RaycastTarget = false},
        },
    }
end

-- A choice beside the list of servers: those where the player has been, or a group. It includes the gap below.
local function option(name, words, isOn)
    return Controls.Area(name, {0, 0, 280, Finger}) {
        UILoginServerOption, BlockingGraphic,
        Toggle {
            Colors = Controls.States, TargetGraphic = "Tile", Mark = "Mark", Group = "Options", IsOn = isOn,
            OnValueChanged = {
                {Target = name, Method = "OnServerOptionToggleClick", What = "Nothing"},
                {Target = screen, Method = "DisplayServerList", What = "Nothing"},
            },
        },
        Controls.Frame("Tile", {0, 0, 280, Finger - 14}, Shade) {
            Controls.Whole "Mark" {Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Sun, RaycastTarget = false}},
        },
        Controls.Label("Text_ServerOptionName", {16, 0, 248, Finger - 14}, words, 26, {Style = "Bold", Alignment = "MiddleCenter", BestFit = true, BestFitMin = 16, BestFitMax = 26}),
    }
end

local function field(name, top, text, look)
    return Controls.Frame(name, {30, top, 580, Finger}, Shade) {
        InputField {Colors = Controls.States, TextComponent = "Text", Placeholder = "Nothing", CharacterLimit = 64} (look or {}),
        Controls.Label("Text", {24, 0, 532, Finger}, "", 32, {Style = "Bold"}),
        Controls.Label("Nothing", {24, 0, 532, Finger}, text, 30, {Color = Ink .. "80"}),
    }
end

-- A monster that waits on the grass, with its shadow. place: where, from 0 on the left of the screen to 1 on the right.
local function monster(name, place, size, shadow)
    local function at(look) return RectTransform {AnchorMin = {place, 0.5}, AnchorMax = {place, 0.5}} (look) end
    return {
        Object(name .. "'s shadow") {
            at {AnchoredPosition = {0, -206}, SizeDelta = {shadow, 36}},
            Image {Sprite = "resources/Shapes/Disc", Color = "#2f5a1f50", RaycastTarget = false},
        },
        Object(name) {
            at {Pivot = {0.5, 0}, AnchoredPosition = {0, -212}, SizeDelta = size},
            Image {Sprite = "ui/login/" .. name, RaycastTarget = false},
        },
    }
end

-- Places something at this height above the middle of the lower edge; on high screens a little higher, within reach of a thumb.
local function low(height, size)
    return RectTransform {AnchorMin = {0.5, 0.12}, AnchorMax = {0.5, 0.12}, Pivot = {0.5, 0}, AnchoredPosition = {0, height - 90}, SizeDelta = size}
end

-- Places something in the list of servers, to the right of the choices.
local function beside(top, height)
    return RectTransform {AnchorMin = {0, 1}, AnchorMax = {1, 1}, Pivot = {0, 1}, AnchoredPosition = {336, -top}, SizeDelta = {-362, height}}
end
-- lua/UICtrlManager.lua sets the width of the cells, so that two fill a row.
local function cells() return GridLayoutGroup {CellSize = {437, Finger}, Spacing = {14, 14}} end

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
            Image {Sprite = "resources/UIPrefab/Loa_BackPage_01", PreservesAspect = true, RaycastTarget = false}, edge(),
        },
        Object "Monsters" {
            RectTransform {AnchorMin = {0, 0}, AnchorMax = {1, 1}, SizeDelta = {0, 0}},
            Animation {Clips = {"ui/login/Breathe"}, PlaysAutomatically = true},
            monster("Sproutling", 0.148, {225, 300}, 200), monster("Pebblet", 0.852, {265, 220}, 250),
        },
        -- On high screens, it stands lower, clear of the buttons in the corner.
        Object "Logo place" {RectTransform {AnchorMin = {0.5, 0.42}, AnchorMax = {0.5, 0.42}, AnchoredPosition = {0, 305}, SizeDelta = {1000, 200}}},
        Object "Logo picture" {
            Active = false, RectTransform {AnchorMin = {0.5, 0.42}, AnchorMax = {0.5, 0.42}, AnchoredPosition = {0, 305}, SizeDelta = {800, 200}},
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
                    Controls.Label("Name", {84, 0, 350, Finger}, "", 32, {Style = "Bold", BestFit = true, BestFitMin = 14, BestFitMax = 32}),
                },
                press("Change", {450, 8, 200, Finger - 20}, 1202, Controls.Quiet, "OnSwitchServerButtonClick"),
            },
            Object "Privacy" {
                low(256, {540, Finger}),
                Controls.Frame("Paper", {0, 9, 540, 72}, "#fffaf0d0"),
                Controls.Area("Agrees", {0, 0, Finger, Finger}) {
                    BlockingGraphic, Toggle {Colors = Controls.States, TargetGraphic = "Box", Mark = "Mark", IsOn = true},
                    Controls.Frame("Box", {18, 19, 52, 52}, Shade) {Controls.Disc("Mark", {12, 12, 28, 28}, Green)},
                },
                Controls.Area("Words", {Finger - 4, 0, 434, Finger}) {
                    TextPic {
                        FontSize = 26, Color = Ink, Alignment = "MiddleLeft", BestFit = true, BestFitMin = 16, BestFitMax = 26, Sideways = "Overflow",
                    },
                    LanguageText {ID = 1213},
                },
            },
        },

        Object "Form" {
            low(130, {640, 404}),
            Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Paper},
            Shadow {EffectColor = "#1d1a2680", EffectDistance = {0, -8}},
            Controls.Label("Title", {36, 4, 200, 76}, 1205, 34, {Style = "Bold", BestFit = true, BestFitMin = 20, BestFitMax = 34}),
            Controls.Label("New players", {246, 4, 290, 76}, 1217, 22, {BestFit = true, BestFitMin = 16, BestFitMax = 22}),
            field("Account", 78, 1206), field("Password", 182, 1207, {Password = true}),
            Controls.Tick("Remember", {36, 288, 280, Finger}, 1208, {Navigation = within {Up = "Password", Right = "Log in"}}),
            press("Log in", {330, 288, 280, Finger}, 1205, nil, "OnLoginButtonClick", within {Up = "Password", Left = "Remember"}),
            Controls.Close(590, 42, click("OnBackButtonClick", within {Down = "Account"})) {Controls.Clicks()},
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
                RectTransform {AnchorMin = {0, 0.5}, AnchorMax = {1, 0.5}, SizeDelta = {-84, 652}},
                Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Paper},
                Shadow {EffectColor = "#1d1a2680", EffectDistance = {0, -8}},
                Controls.Area("Pages", {24, 26, 280, 480}) {
                    BlockingGraphic, RectMask, ScrollRect {Content = "Options", Horizontal = false},
                    Object "Options" {
                        RectTransform {AnchorMin = {0, 1}, AnchorMax = {1, 1}, Pivot = {0, 1}, SizeDelta = {0, 480}},
                        ToggleGroup, GridLayoutGroup {CellSize = {280, Finger}},
                        option("Group", "", false) {Active = false},
                        option("Mine", 1203, true),
                    },
                },
                press("Done", {24, 534, 280, Finger}, 1204, nil, "OnBackButtonClick"),

                Controls.Label("Title of the first", {340, 22, 880, 44}, "", 26),
                server("First", "Text_ServerItemName", "Image_ServerItemState", "Image_Higlight"),
                Controls.Label("Title of the others", {340, 172, 880, 44}, "", 26),
                Object "View" {
                    beside(220, 404), BlockingGraphic, RectMask, ScrollRect {Content = "Servers with roles", Horizontal = false},
                    Object "Servers with roles" {
                        RectTransform {AnchorMin = {0, 1}, AnchorMax = {1, 1}, Pivot = {0, 1}, SizeDelta = {0, 404}}, cells(),
                    },
                },
                Object "Servers of the group" {beside(220, 404), cells()},
                -- Copied into the two grids above.
                Object "Templates" {Active = false, server("Server", "Text_ServerItemName", "Image_ServerItemState", "Image_Higlight")},
            },
        },

        Object "Version" {
            RectTransform {AnchorMin = {0, 0}, AnchorMax = {0, 0}, Pivot = {0, 0}, AnchoredPosition = {16, 6}, SizeDelta = {600, 32}},
            Text {FontSize = 20, Color = Paper, Alignment = "MiddleLeft", RaycastTarget = false}, Outline {EffectColor = "#3f5a2fc0", EffectDistance = {1, 1}},
            AutoAdjustAllScreen {Align = "LEFT"},
        },
        Controls.KeyCursor(),
    }
end
