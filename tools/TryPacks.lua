-- The start of a program that tries everything in a game's packs: a list of its scenes and nothing else. docs/making-a-game.md says how.
return {Object "All packs" {TestLoadAllAssetBundle {scene_config = "", extraSceneNames = {"Meadow"}}}}
