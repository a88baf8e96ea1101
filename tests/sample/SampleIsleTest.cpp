/*
 * Sends one player on a long round and reads from the log what the visits were like. Two drivers
 * share the way: the Lua script in Notes reacts to arrivals, leads on and prints notes, while a
 * trace of drags and taps at fixed frames does the rest and has to fit the script's waits. The
 * order is town, isle, level, isle, map, isle, town. The script counts visits, so the third stay
 * on the isle lasts until a tap instead of leading to the map again.
 */
#include "engine/base/Files.h"
#include "tests/sample/InstalledGame.h"

#include <gtest/gtest.h>

#include <algorithm>

// A script that logs what a player would notice: whether the ground stays under the finger that drags it, whether the
// isle has a pointer for everybody out of view and no others, and whether the town is the same before and after.
static constexpr const char* Notes = R"(
    local Places = require 'Places/Places'

    local function groundUnder(x, y)
        local ray = Camera.Main:ScreenPointToRay(Vector3(x, y, 0))
        return ray:At(Plane.Hit(Plane.New(Vector3.Up, Vector3.Zero), ray))
    end

    -- Whenever a finger rests during a drag, the same ground has to be under it.
    local function watchFinger()
        local held, still, last = nil, 0, nil
        while true do
            Yield()
            local finger = Input.Touches.Count > 0 and Input.Touches[0].Position
            still = finger and last and finger.x == last.x and finger.y == last.y and still + 1 or 0
            if not finger then held = nil end
            if still == 5 then
                local ground = groundUnder(finger.x, finger.y)
                if held then print('The ground has followed: ' .. tostring(Vector3.Distance(held, ground) < 0.3)) end
                held = ground
            end
            last = finger and Vector2(finger.x, finger.y)
        end
    end

    local function countPointers()
        local marks, count = SceneObject.Find('UI_Isle_Panel').Transform:Find('Pointers'), 0
        for i = 0, marks.ChildCount - 1 do count = count + (marks:Child(i).SceneObject.IsActive and 1 or 0) end
        for number = 1, 5 do
            local place = SceneObject.Find(number .. '_doll').Transform
            if not IsleOfConquestSceneControl.Instance:IsInFrustum(place) then count = count - 1 end
        end
        return count
    end

    -- Logs what the town is like once the camera has landed and the player has zoomed.
    local function lookAtTown(town)
        WaitForSeconds(13)
        local _, at = town:GetOwnPlayerPos()
        local bodies, count = SceneObject.Find('ActorRoot').Transform, 0
        for i = 0, bodies.ChildCount - 1 do count = count + (bodies:Child(i).SceneObject.IsActiveInHierarchy and 1 or 0) end
        print(('Town: %d characters, %.1f away'):format(count, Vector3.Distance(Camera.Main.Transform.Position, at)))
    end

    local function lookAtIsle()
        StartCoroutine(watchFinger)
        while true do
            WaitForSeconds(1)
            if not SceneObject.Find('1_doll') then return end
            local middle = groundUnder(Camera.Main.PixelWidth / 2, Camera.Main.PixelHeight / 2)
            print(('Isle: %.1f %.1f, %d pointers too many'):format(middle.x, middle.z, countPointers()))
        end
    end

    -- Leads from the town to the isle. A tap of the test leads on to the woods, and this script back to the isle, to the captain's map,
    -- and to the isle once more.
    local visits = {}
    EventManager.Listen('OnArrive', function(place)
        visits[place] = (visits[place] or 0) + 1
        StartCoroutine(function()
            if place == Places.Isle then StartCoroutine(lookAtIsle) end
            if place == Places.Town then lookAtTown(GameTownSceneControl.GetInst()) end
            WaitForSeconds(1)
            if place == Places.Town and visits[place] == 1 then
                GameTownSceneControl.GetInst():OwnPlayerGotoObj(SceneObject.Find('PF_Island'))
            elseif place == Places.Level or place == Places.Chart then
                Places.Go(Places.Isle)
            elseif place == Places.Isle and visits[place] == 2 then
                Places.Go(Places.Chart)
            end
        end)
    end)
)";

TEST(SampleIsle, IsSeenFromAboveAndLeavesTheTownAsItWas) {
    InstalledGame game;
    const std::string script = game.Content() + "/notes.lua";
    Files::Write(script, Notes);
    using Way = std::vector<std::pair<int, int>>;
    // Drags a finger from each point to the next one in ten frames, and lets it rest there for eight.
    const auto drag = [](int frame, const Way& ends) {
        // Needs at least one point. The script stores the ground at a finger's first rest and
        // compares from the second on, so it takes three points to get a line about the ground;
        // drags with two just move the view.
        std::string trace = InstalledGame::Down(frame, ends[0].first, ends[0].second);
        for (std::size_t i = 1; i < ends.size(); ++i)
            for (int step = 1; step <= 18; ++step) {
                const auto [x, y] = ends[i - 1];
                // Steps 11 to 18 keep the finger where step 10 has put it. The script acts when
                // the position has stayed the same for five frames, at step 15, so eight frames of
                // rest are enough.
                const int part = std::min(step, 10);
                // Multiplies before it divides, as 3 / 10 alone would be 0. From 667 to 567, step
                // 3 gives 667 - 100 * 3 / 10 = 637.
                trace += InstalledGame::Move(++frame, x + (ends[i].first - x) * part / 10, y + (ends[i].second - y) * part / 10);
            }
        return trace + InstalledGame::Up(frame + 1);
    };
    // The same long drag comes three times, to push the view into the corner, where it ends at a
    // known place. The touch at frame 880 relies on that, as the entrance to the woods has to be
    // under 886, 430.
    const std::string player =
        InstalledGame::EnterAsNew(90) + InstalledGame::Tap(200, 510, 567) + drag(425, {{900, 600}, {900, 100}}) +
        // On the isle: moves the view to and fro, drags it into a corner, and taps on the entrance to the woods
        drag(730, {{667, 425}, {567, 325}, {767, 425}}) + drag(790, {{300, 600}, {1100, 200}}) + drag(812, {{300, 600}, {1100, 200}}) +
        drag(834, {{300, 600}, {1100, 200}}) + InstalledGame::Drag(880, {{886, 430}, {889, 432}}) +
        // At last, back to the town
        InstalledGame::Tap(1150, 186, 681);
    const std::string log =
        game.Play(1430, player, "one",
                  " --script " + script + InstalledGame::PicturesOf("isle", {{720, "arrival"}, {876, "corner"}, {1420, "town"}}));
    // Cuts out the first note on the town, up to the end of its line. If there is none, find gives
    // npos and substr throws std::out_of_range, which fails the test.
    const std::string town = log.substr(log.find("Town: "), log.find('\n', log.find("Town: ")) - log.find("Town: "));
    // The town at the end of the list is the one that counts, as the first was taken from this
    // log. The trace zooms during the first visit alone, so the same distance at the end means
    // that the zoom was kept.
    ExpectInOrder(log, {town, "The player is on the isle.", "The ground has followed: true", "Isle: -17.0 9.5, 0 pointers too many",
                        "The player is in the level.", "The player sees the map.", "The player is on the isle.", town});
}
