-- The book over the meadow: who lives there, and what each of them is like. Changes show at once, in the book and outside.
local MonsterBook = {}

local InMeadow, InPortrait = 0, 9  -- layers

local function fade(group, from, to)
    for step = 0, 12 do
        group.alpha = from + (to - from) * step / 12
        Yield()
    end
end

function MonsterBook.Open(interface, monsters)
    local book = SceneObject.Copy(SampleGame.FindTemplate('Book'), interface).transform
    local page = book:Find('Page')
    local function control(path, class) return page:Find(path):GetComponent(class) end
    local name, mood, size = control('Name', InputField), control('Mood', Slider), control('Size', Slider)
    local jumps, kinds, colors = control('Jumps', Toggle), control('Kinds', Dropdown), page:Find('Colors')
    local rows = page:Find('List/View/Rows')
    local painter = SceneObject.Find('Painter'):GetComponent(Camera)
    local chosen

    local function choose(monster)
        if chosen then chosen.body.sceneObject:SetLayerOfTree(InMeadow) end
        chosen = monster
        monster.body.sceneObject:SetLayerOfTree(InPortrait)
        painter.transform.position = monster.body.position + Vector3(0, 0.85, -4)
        control('Stage/Portrait', Turntable).thing = monster.body
        name.text, mood.value, size.value, jumps.isOn = monster.name, monster.mood, monster.size, monster.jumps
        colors:GetChild(monster.color - 1):GetComponent(Toggle).isOn = true
    end

    -- A row for each monster, and a choice for each kind.
    local known = {}
    for i, monster in ipairs(monsters) do
        local title = monster.kind.title
        local row = SceneObject.Copy(SampleGame.FindTemplate('Row'), rows).transform
        row:Find('Face'):GetComponent(Image).sprite = SampleGame.FindSprite(monster.body.name)
        row:Find('Name'):GetComponent(Text).text = monster.name
        row:Find('Kind'):GetComponent(Text).text = title
        local toggle = row:GetComponent(Toggle)
        toggle.group = rows:GetComponent(ToggleGroup)
        toggle.onValueChanged:AddListener(function(on) if on then choose(monster) end end)
        toggle.isOn = i == 1
        if not known[title] then
            known[title] = true
            local entry = DropdownEntry.New()
            entry.text = title
            kinds:AddOptions({entry})
        end
    end
    local function filter()
        local count = 0
        for i, monster in ipairs(monsters) do
            local fits = kinds.value == 0 or kinds.captionText.text == monster.kind.title
            rows:GetChild(i - 1).sceneObject:SetActive(fits)
            count = count + (fits and 1 or 0)
        end
        rows.sizeDelta = Vector2(272, count * 94 - 10)
    end
    filter()
    kinds.onValueChanged:AddListener(filter)

    name.onValueChanged:AddListener(function(text)
        chosen.name = text
        for i, monster in ipairs(monsters) do
            rows:GetChild(i - 1):Find('Name'):GetComponent(Text).text = monster.name
        end
    end)
    name.onEndEdit:AddListener(function(text) print('A ' .. chosen.body.name .. ' is called ' .. text .. ' now.') end)
    mood.onValueChanged:AddListener(function(value) chosen:SetMood(value) end)
    size.onValueChanged:AddListener(function(value) chosen:SetSize(value) end)
    jumps.onValueChanged:AddListener(function(on) chosen.jumps = on end)
    for i = 1, colors.childCount do
        local spot = colors:GetChild(i - 1)
        spot:GetComponent(Toggle).onValueChanged:AddListener(function(on)
            if on then chosen:SetColor(i, spot:GetComponent(Image).color) end
        end)
    end
    local function jump() chosen:Jump() end
    control('Jump', Button).onClick:AddListener(jump)
    control('Stage/Portrait', Turntable).tapped:AddListener(jump)

    local opener = interface:Find('Open book').sceneObject
    opener:SetActive(false)
    painter.enabled = true
    StartCoroutine(fade, book:GetComponent(CanvasGroup), 0, 1)
    control('Close', Button).onClick:AddListener(function()
        StartCoroutine(function()
            book:GetComponent(CanvasGroup).interactable = false
            fade(book:GetComponent(CanvasGroup), 1, 0)
            painter.enabled = false
            opener:SetActive(true)
            chosen.body.sceneObject:SetLayerOfTree(InMeadow)
            Object.Destroy(book.sceneObject)
        end)
    end)
end

return MonsterBook
