-- The player's guild, as the game server says it. The client calls OnValueChange; LuaHelper.GetMyGuild() returns the same guild.
Guild = {Members = 1}  -- the key of the number of members

function Guild.OnValueChange(guild, key, change, source)
    if key == Guild.Members then print(('%s has %d members now.'):format(guild.Name, guild:GetValue(key))) end
end
