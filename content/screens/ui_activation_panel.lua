-- Asks for the code without which the login server doesn't let this account in.
local page = (require "parts/Request") ("ui_activation_panel", {Title = 113, Tips = 114, Nothing = 115, Go = 116, Limit = 40})

return page {
    UI_Activation_Panel {
        text_title = "Title", text_tips = "Tips", input = "Field",
        btn_confirm = "Go", btn_cancel = "Quiet", btn_cancel_bg = "Shade",
    },
}
