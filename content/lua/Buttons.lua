-- The panel over all places: ways to other places, the player's things, and hints about new letters.
local Bag = require 'Pages/Bag'
local Battlefield = require 'Places/Battlefield'
local Chat = require 'Pages/Chat'
local Clearing = require 'Places/Clearing'
local Guide = require 'Story/Guide'
local KeyCursor = require 'KeyCursor'
local Mail = require 'Pages/Mail'
local MonsterBook = require 'Pages/MonsterBook'
local Page = require 'Pages/Page'
local Places = require 'Places/Places'
local Post = require 'Neighbors/Post'
local Shape = require 'Shape'
local Texts = require 'Texts'
local Today = require 'Pages/Today'
local Buttons = {}

-- Shows when the next letter comes and how many are unread, and announces each new one: a touch on the hint opens the letter.
local function showPost(panel, openMail)
    local things, hints, senders = panel.Transform:Find('Things'), panel.Transform:Find('Hints'):GetComponent(UIDisplayOneByOne), {}
    local timer = things:Find('Next/Time'):GetComponent(CountDownTimer)
    local function count()
        local unread = Post.CountUnread()
        things:Find('New').SceneObject:SetActive(unread > 0)
        things:Find('New/Count'):GetComponent(Text).Text = tostring(unread)
    end
    hints.OnShowItem = function(hint)
        local letter, place = table.remove(senders, 1), hints.Transform.AnchoredPosition
        hints.Transform.AnchoredPosition = Vector2(place.x, Shape.isSquare and -294 or -152)  -- clear of the buttons
        Post.ShowSender(letter, hint.Transform:Find('Face'):GetComponent(Image))
        hint.Transform:Find('Words'):GetComponent(Text).Text = Texts.Interface('LetterFrom', Post.SenderOf(letter))
        hint:GetComponent(Button).OnClick = function()
            Audio.PressButtonSound()
            openMail(letter)
        end
    end
    timer.OnTimerFinished = Post.Deliver
    EventManager.Listen('OnLetterRead', count)
    EventManager.Listen('OnLetter', function(letter)
        Audio.Play(Audio.Post)
        Motiva.uTweenShake.Begin(things:Find('Mail/Middle/Picture').SceneObject, Vector3(9, 9, 0), 0.7, 0)
        table.insert(senders, letter)
        hints:ShowOne()
        Post.CountDown(timer)
        count()
    end)
    Post.CountDown(timer)
    count()
end

-- The buttons of each place. The first one gets the keyboard focus. All other places only have the way back: in the
-- clearing, fingers are for the camera, and the market needs the room.
local Present = {
    [Places.Meadow] = {'Book', 'To pond', 'To clearing', 'To fight', 'To town', 'Today', 'Chat', 'Mail', 'Bag'},
    [Places.Pond] = {'To meadow', 'Today', 'Chat', 'Mail', 'Bag'},
    [Places.Town] = {'To meadow', 'Chat', 'Mail', 'Bag'}, [Places.Home] = {'To town', 'Chat', 'Mail', 'Bag'}, [Places.Guild] = {'To town'},
    [Places.World] = {'To town'}, [Places.Isle] = {'To town'}, [Places.Level] = {'To town'}, [Places.Chart] = {'To town'},
}
local WayBack = {'To meadow'}
local left  -- the place that the player has left last
EventManager.Listen('OnLeave', function(place) left = place end)

-- A fight that began in the level or on the world map has the buttons of that place.
local function buttonsOf(place)
    local hasMet = place == Places.Battlefield and (left == Places.Level or left == Places.World)
    return Present[hasMet and left or place] or WayBack
end

-- Opens the panel. monsters: those in the book.
function Buttons.Show(monsters)
    VantorFramework.PanelManager.CreatePanel('UI_Buttons_Panel', function(_, panel)
        local screen = panel:GetComponent(VantorFramework.LuaBehaviour)
        local buttons = {}
        local function button(name, press)
            local object = panel.Transform:Find(name).SceneObject
            screen:AddClick(object, press, false)  -- false: it also works just after a tap on the ground
            table.insert(buttons, object)
            return object
        end
        local opener
        opener = button('Things/Book', function()
            if monsters[1] then MonsterBook.OpenFor(opener, monsters) end
        end)
        button('Ways/To pond', function() Places.Go(Places.Pond) end)
        button('Ways/To clearing', function() Clearing.Enter() end)
        button('Ways/To fight', Battlefield.Enter)
        button('Ways/To town', function() Places.Go(Places.Town) end)
        button('Ways/To meadow', function() Places.Go(Places.Meadow) end)
        local things = panel.Transform:Find('Things'):GetComponent(CanvasGroup)
        EventManager.Listen('OnPlace', function(place)
            local present, isPresent = buttonsOf(place), {}
            for _, name in ipairs(present) do isPresent[name] = true end
            for _, object in ipairs(buttons) do
                object:SetActive(isPresent[object.Name] == true)
                if object.Name == present[1] then KeyCursor.Select(object) end
            end
            local hasThings = isPresent.Mail == true
            things.Alpha, things.Interactable, things.BlocksRaycasts = hasThings and 1 or 0, hasThings, hasThings
            panel.Transform:Find('Hints').SceneObject:SetActive(hasThings)  -- hints about letters wait until the player can read them
        end)
        local ways = panel.Transform:Find('Ways').SceneObject
        EventManager.Listen('OnFight', function(isOn) ways:SetActive(not isOn) end)  -- in a pause, the player can leave
        EventManager.Listen('OnStory', function(isOn)
            panel:GetComponent(Motiva.uTweenAlpha):Play(not isOn)
            panel:GetComponent(CanvasGroup).Interactable = not isOn  -- or arrow keys would lead to the hidden buttons
        end)
        -- Pages, and what leads from one to another
        local bag, mail
        local function openBag() Bag.OpenFor(bag) end
        local function openMail(letter) Mail.OpenFor(mail, openBag, letter) end
        bag, mail = button('Things/Bag', openBag), button('Things/Mail', function() openMail() end)
        EventManager.Listen('OnThing', function(name)
            if Page.IsOpen() then return end  -- a finger that was on the screen before the page opened has tapped the thing
            if name == 'Chest' then openBag() elseif name == 'Table' then openMail() end
        end)
        button('Things/Chat', function() Chat.OpenFor(panel.Transform:Find('Things/Chat').SceneObject) end)
        button('Things/Today', function()
            Today.OpenFor(panel.Transform:Find('Things/Today').SceneObject, {function() Places.Go(Places.Pond) end, Clearing.Enter, openMail})
        end)
        BubbleInfo.SetRoomAbove(0.16)  -- titles and words in the scenes stay below the buttons
        BubbleInfo.SetRoomAtLeft(0)    -- the client keeps the isle's value when a player logs out there
        Guide.Begin(panel)
        showPost(panel, openMail)
        Player.ShowOn(panel.Transform:Find('Player'))
        KeyCursor.Lead(panel.Transform:Find('Cursor'), opener.Transform)
    end, nil)
end

return Buttons
