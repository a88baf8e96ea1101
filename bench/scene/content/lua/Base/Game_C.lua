-- Replaces this script of the sample game: shows one scene with sprites.
Game = {}

function Game.OnInitOK()
    VantorFramework.GameManager.IsPrivacyOk = true
    local first
    first = UpdateBeat:Add(function()
        UpdateBeat:RemoveListener(first)
        SceneSchedulerNative.SetNeedLoading(false, false)
        SceneSchedulerNative.AddScene(1, 'Sprites')
        SceneSchedulerNative.SetMainScene(1, 'Sprites')
        SceneSchedulerNative.Goto(1, nil, function()
            LoginManager.Instance:CloseLogin()  -- nobody logs in
            SceneObject.Find('Camera'):KeepAcrossLoads()
            SceneSchedulerNative.AddScene(2, 'Scenes_Login')
            SceneSchedulerNative.ClearScene(2)  -- or the login's scene would be drawn behind the sprites
            LuaHelper.GetGameManager():GetGameModule('CameraModule').Pos = Vector3(667, 375, -10)
            local eye = Camera.Main
            eye.Background, eye.Orthographic, eye.OrthographicSize, eye.Far = Color(0.2, 0.33, 0.47), true, 375, 100
            require('Sprites')(Count or 0)
        end, nil, 0)
    end)
end
