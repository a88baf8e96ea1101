/*
 * Builds a game in which Lua scripts can play timelines with two actors made from one small
 * prefab. The constructor adds that prefab to the caller's files, sets up the managers, defines
 * the Lua functions and calls Prepare(), which loads the prefabs and sets the globals hero and
 * foe. play() keeps the last timeline in the global line, and Done counts the timelines that have
 * completed.
 */
#include "tests/battle/commands/GameWithSkills.h"

#include "client/assets/ResourceManager.h"
#include "client/audio/AudioManager.h"
#include "client/boot/GameManager.h"
#include "client/framework/AppFacade.h"
#include "tests/audio/Sounds.h"

#include <filesystem>
#include <utility>

static std::map<std::string, std::string> WithHero(std::map<std::string, std::string> files) {
    // merge() leaves an entry alone whose path is there already, so a test can bring its own Hero
    // or Spark.
    files.merge(std::map<std::string, std::string>{
        {"effects/Spark.lua", "return Object 'Spark' {ParticleSystem {}, Object 'Tail' {TrailRenderer {}}}"},
        {"se/vo_hero_idle_01.wav", ToneFile(3)},
        {"monsters/Hero.lua", R"(return Object "Hero" {
            VantorActorCtrl, AudioCtrl {Clips = {"se/vo_hero_idle_01"}},
            Object "Root", Object "Body" {Object "Socket_Head" {LocalPosition = {0, 2, 0}, LocalRotation = {0, 0, 90}}},
        })"},
    });
    return files;
}

GameWithSkills::GameWithSkills(std::map<std::string, std::string> files) : GameWithPacks(WithHero(files)) {
    // Sees the caller's files only, as WithHero() got a copy. skills/Turn.lua becomes "Turn =
    // PoolRootType.SKILL, ", so the file's name has to be a valid name in Lua.
    for (const auto& [path, text] : files)
        if (path.starts_with("skills/"))
            m_Skills += std::filesystem::path(path).stem().string() + " = PoolRootType.SKILL, ";
    Clock::SetFixedFrameTime(0.05);
    AppFacade::GameManagerObject()->KeepAcrossLoads();
    AppFacade::Instance().AddManager<GameManager>("GameManager");
    AppFacade::Instance().AddManager<AudioManager>("AudioMgr");
    State->Globals().Set("manager", ResourceManager::GetInst());
    Run(R"(
        Battle, Done = VantorBattleEngine, 0
        function prepare(names) manager:PreloadPrefabListAsync(names, function(pool) Ready = pool end) end
        function actor(name, x)
            local actor = VantorFramework.ResourceManager.LoadPrefabSyncAndCreateActorCtrl(1, 1, x, 0, 0, x, 0, name, 200)
            return actor
        end
        function play(name, ...)
            line = Battle.PlayTimeLine(name, hero and hero.SceneObject, foe and foe.SceneObject, PlayTimeLineMode.DEFAULT_MODE, ...)
            if line then line.CompleteCallFunc = function() Done = Done + 1 end end
        end
    )");
    Prepare();
    EXPECT_THAT(Errors(), testing::IsEmpty());
    Seen();
}

void GameWithSkills::Prepare() {
    Run("prepare {Hero = PoolRootType.ACTOR, " + m_Skills + "}");
    FinishLoads();
    EXPECT_EQ(Run("hero, foe = actor('Hero', 3), actor('Hero', -3)"), "");
}

int GameWithSkills::InUse(const std::string& pool) const {
    // A pool that doesn't exist counts as one without active copies.
    const auto found = Pools.GetPools().find(pool);
    return found == Pools.GetPools().end() ? 0 : found->second->GetActiveCount();
}
