-- A page for developers with the controls that no screen of the sample game needs:
--
--     ./play --script tools/Workbench.lua
local panels = VantorFramework.PanelManager

-- A touch on a control's name tells more of it.
local about = {
    ['VantorEngine.UI.SpriteButton'] = 'A button that changes several pictures while it is touched or pressed.',
    ['Motiva.uPlayTween'] = 'A touch plays the tweens of something else, here a Motiva.uTweenPath: there, and back again.',
    ['Motiva.ToggleActiveObjects'] = 'Some objects are there while the toggle is on, others while it is off.',
    UI_Item_Container = 'A slot for an item. The layout alone says which buttons put something in.',
    UILevelScrollView = 'Fifty rows for levels.',
    BottomScrollViewLayout = 'A strip whose items are largest in the middle.',
    AutoLayoutGridView = 'So many cells fill their grid, whatever its size.',
    UIImageMirror = 'Makes a whole picture of its half. A RectFixedScale keeps it in its proportions.',
}

panels.CreatePanel('Workbench', function(_, panel)
    local screen, page = panel:GetComponent(VantorFramework.LuaBehaviour), panel.Transform:Find('Page')
    local slot, tip = page:Find('UI_Item_Container/Inside'), page:Find('Tips/Tip')
    slot:Find('Slot'):GetComponent(UI_Item_Container):setContent(slot:Find('Key').SceneObject)
    slot:Find('Key').SceneObject:SetActive(false)
    for name, words in pairs(about) do
        local title = page:Find(name .. '/About').SceneObject
        screen:AddClick(title, function()
            local isNew = tip:Find('Words'):GetComponent(Text).Text ~= words
            tip.SceneObject:SetActive(isNew or not tip.SceneObject.IsActive)
            tip:Find('Words'):GetComponent(Text).Text = words
            tip:GetComponent(UIScreenAdapter):AdaptScreen(title)
        end)
    end
    screen:AddClick(page:Find('Close').SceneObject, function() panels.ClosePanelUI(panel) end)
end, nil)
