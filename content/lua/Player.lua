-- The player, as known to the game server. The client calls the functions whose names begin with On; LuaHelper.GetMe()
-- returns the same player.
local json = require 'cjson'
Player = {Money = 1, Level = 5}  -- keys of the values that this game shows

-- What this phone remembers of its player for the next run: a value for each name. Recall returns nil if there is none.
local function keyOf(name) return name .. ' of player ' .. LuaHelper.GetMe().IdText end
function Player.Remember(name, value) PlayerPrefsX.Set(keyOf(name), json.encode(value)) end
function Player.Recall(name)
    return PlayerPrefsX.HasKey(keyOf(name)) and json.decode(PlayerPrefsX.Get(keyOf(name))) or nil
end

-- Shows the player's name and money on a badge, now and after each login and each change of a value.
function Player.ShowOn(badge)
    local function refresh()
        local me = LuaHelper.GetMe()
        badge:Find('Name'):GetComponent(Text).Text = me.NickName
        badge:Find('Money'):GetComponent(Text).Text = ('%d'):format(me:GetValue(Player.Money))
        badge.SceneObject:SetActive(me.NickName ~= '')
    end
    EventManager.Listen('OnPlayerChanged', refresh)
    refresh()
    StartCoroutine(function()  -- the name may come later than the rest
        while LuaHelper.GetMe().NickName == '' do Yield() end
        refresh()
    end)
end

function Player.OnLogin(player)
    print(player.NickName .. ' is here.')
    EventManager.OnGlobalEvent('OnPlayerChanged')
end

-- source: the server's number for the reason.
function Player.OnValueChange(player, key, change, source)
    if key == Player.Level then print(('%s has reached level %d.'):format(player.NickName, player:GetValue(key))) end
    EventManager.OnGlobalEvent('OnPlayerChanged')
end

function Player.OnLogout(player) print(player.NickName .. ' leaves.') end

-- Forgets the name: otherwise, the next player would be shown with it until their own comes.
function Player.OnRelease(player) player:SetNickName('') end
