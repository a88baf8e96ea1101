-- Replaces the first scene of a game, and tries everything in its packs and the scenes that are named here. "Try it out" in
-- docs/making-a-game.md says how.
return {Object "All packs" {
    Canvas,  -- parts of screens look for a canvas above them
    TestLoadAllAssetBundle {scene_config = "", extraSceneNames = {
        "BattleStage", "Battlefield", "Chart", "Clearing", "DemoAdventure", "DemoBattle", "DemoCells", "DemoFountain", "DemoOrbits", "DemoPath",
        "DemoRoad", "DemoStory", "DemoWanderers", "Guild", "Home", "Isle", "Level", "Market", "Meadow", "Pond", "Town", "World",
    }},
}}
