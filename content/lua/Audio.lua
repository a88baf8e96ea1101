-- Plays the game's music and sounds. These are the ones that scripts choose by name, with their ids in the table client/AudioConfig.
Audio = {Morning = 1, Contest = 2, Hatch = 101, Post = 104, Take = 105, Send = 106, Victory = 107, Click = 201, Door = 235}

local manager = LuaHelper.GetAudioManager()

function Audio.Begin()
    manager:Init()
    manager:SetBgmVolume(1)
    manager:SetSEVolume(1)
    manager.SkillVolume = 1
    SceneObject.Find('AudioListener').Transform.Position = Camera.Main.Transform.Position  -- the player's ears
end

function Audio.End() manager:Clear() end

function Audio.PlayMusic(sound)
    manager:Play(SoundType.BGM, sound)
end

function Audio.Play(sound) manager:Play(SoundType.SE, sound) end

-- Plays a sound where something happens in the scene: it comes a little from the left or right.
function Audio.PlayAt(position, sound) Audio.Place(manager:Play(SoundType.SE, sound), position) end

function Audio.Place(source, position)
    source.Transform.Position = position
    source.SpatialBlend, source.MinDistance = 1, 5
end

-- The client calls this at each click or change that a script listens to by AddClick or AddValueChange, unless the control has a SoundID.
function Audio.PressButtonSound()
    manager:Play(SoundType.SE, Audio.Click)
end
