-- Pages for developers with the controls that no screen of the sample game needs:
--
--     ./play --script tools/Workbench.lua
local panels = VantorFramework.PanelManager

-- What a touch on a control's name shows.
local about = {
    ['VantorEngine.UI.SpriteButton'] = 'A button that changes several pictures while it is touched or pressed.',
    ['Motiva.uPlayTween'] = 'A touch plays the tweens of something else, here a Motiva.uTweenPath: there, and back again.',
    ['Motiva.ToggleActiveObjects'] = 'Some objects are there while the toggle is on, others while it is off.',
    UI_Item_Container = 'A slot for an item. The layout alone says which buttons put something in.',
    UILevelScrollView = 'Fifty rows for levels.',
    BottomScrollViewLayout = 'A strip whose items are largest in the middle.',
    AutoLayoutGridView = 'So many cells fill their grid, whatever its size.',
    UIImageMirror = 'Makes a whole picture of its half. A RectFixedScale keeps it in its proportions.',

    EnhancedScrollView2D = 'An endless row of cards. A swipe moves it by one.',
    UIRingWrapContent = 'Thousands of cards on an arc, which a finger turns.',
    ScrollViewLayout = 'A list that comes to rest with a card below the mark.',
    EffectMask = 'Sparks that go with their icon, and stay inside the list.',
    UIReplaceDisplayItem = 'Shows what was just won: a few at a time, and each for a while.',
    SmoothTranslateSortObj = 'A row that closes its gaps. A touch takes a card away.',
    ShrinkText = 'Words that get smaller until they fit.',
    ResetWidth = 'Frames as large as their words.',
}

local function write(item, text) item.Transform:Find('Text'):GetComponent(Text).Text = tostring(text) end

-- By page: fills the controls that need a script for that.
local begin = {}

function begin.Workbench(find)
    local slot = find('UI_Item_Container')
    slot:Find('Slot'):GetComponent(UI_Item_Container):setContent(slot:Find('Key').SceneObject)
    slot:Find('Key').SceneObject:SetActive(false)
end

function begin.Lists(find)
    local row = find('EnhancedScrollView2D'):Find('Row/Cards'):GetComponent(EnhancedScrollView2D)
    row.onInitializeItemLua = function(card, index) write(card, index + 1) end
    row:InitItems(9)

    local ring = find('UIRingWrapContent'):Find('Ring'):GetComponent(UIRingWrapContent)
    ring.onInitializeItemLua = function(_, card, index) write(card, index + 1) end
    ring:SetDirection(UIRingWrapContent.RingRotateDirection.contraclockwise)
    ring:InitItem(1000)

    local cards = find('ScrollViewLayout'):Find('Stops/Cards')
    for i = 0, cards.ChildCount - 1 do write(cards:Child(i).SceneObject, i + 1) end

    local won, count = find('UIReplaceDisplayItem'):Find('Won'):GetComponent(UIReplaceDisplayItem), 0
    won.OnShowNext = function(card)
        count = count + 1
        write(card, count)
    end

    local hand = find('SmoothTranslateSortObj'):Find('Hand')
    for i = 0, hand.ChildCount - 1 do
        local card = hand:Child(i).SceneObject
        card:GetComponent(Button).OnClick = function()
            card:SetActive(false)
            hand:GetComponent(SmoothTranslateSortObj):SmoothTranslateSort(false)
        end
    end
end

local function open(name, other)
    panels.CreatePanel(name, function(_, panel)
        local screen, page = panel:GetComponent(VantorFramework.LuaBehaviour), panel.Transform:Find('Page')
        local tip = page:Find('Tips/Tip')
        require('Shape').Fit(page)
        begin[name](function(control) return page:Find(control .. '/Inside') end)
        for control, words in pairs(about) do
            local title = page:Find(control .. '/About')
            if title then
                screen:AddClick(title.SceneObject, function()
                    local isNew = tip:Find('Words'):GetComponent(Text).Text ~= words
                    tip.SceneObject:SetActive(isNew or not tip.SceneObject.IsActive)
                    tip:Find('Words'):GetComponent(Text).Text = words
                    tip:GetComponent(UIScreenAdapter):AdaptScreen(title.SceneObject)
                end)
            end
        end
        local function close() panels.ClosePanelUI(panel) end
        screen:AddClick(page:Find('Close').SceneObject, close)
        screen:AddClick(page:Find('More').SceneObject, function()
            close()
            open(other, name)
        end)
    end, nil)
end
open('Workbench', 'Lists')
