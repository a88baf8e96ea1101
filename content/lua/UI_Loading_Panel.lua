-- The screen between one place and another. The client opens and closes it.
UI_Loading_Panel = {}

local progress

function UI_Loading_Panel.Awake(panel)
    progress = panel.Transform:Find('Progress'):GetComponent(Slider)
    UI_Loading_Panel.Update()
end

function UI_Loading_Panel.Update()
    progress.Value = SceneSchedulerNative.GetLoadProgress()
end
