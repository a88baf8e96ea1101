/*
 * Plays scripted finger input into the installed sample game, then judges the run by its log and
 * by pictures taken at chosen frames. Input, script and pictures go to the game together in one
 * call, so every picture's frame has to fit the frames of the taps and drags. Sight then measures
 * how much of a monster, its eyes or the stars is seen in an area of a picture. The first test
 * runs the same input twice and wants the same log and the same bytes in each picture; the second
 * one repeats only the turning of monsters, on a square screen.
 */
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "tests/Folders.h"
#include "tests/sample/InstalledGame.h"
#include "tests/sample/Sight.h"

#include <gmock/gmock.h>

namespace {

// Each area is x, y, width and height in pixels of the 1334 x 750 screen, in the same coordinates
// as the taps: the tap at (278, 230) lies in FirstNest, which spans 215 to 340 and 170 to 350.
constexpr Area Screen{0, 0, 1334, 750}, Meadow{0, 160, 1334, 300}, FirstNest{215, 170, 125, 180}, Stage{412, 42, 350, 466},
    LeftHalf{0, 0, 667, 750}, RightHalf{667, 0, 667, 750};

// The finger is down for six frames and ends 420 pixels to the right, so the next drag can start
// at frame + 8, and a picture of the result has to come after frame + 6.
std::string Drag(int frame, int x, int y) {
    using Game = InstalledGame;
    return Game::Down(frame, x, y) + Game::Move(frame + 2, x + 100, y + 5) + Game::Move(frame + 4, x + 420, y + 21) + Game::Up(frame + 6);
}

// Two fingers that go apart.
std::string Pinch(int frame) {
    using Game = InstalledGame;
    // The fingers start 300 pixels apart and end 305 apart. They need different numbers, 0 and 1,
    // to count as two fingers at once.
    return Game::Down(frame, 500, 300, 0) + Game::Down(frame, 800, 300, 1) + Game::Move(frame + 2, 498, 300, 0) +
           Game::Move(frame + 2, 803, 300, 1) + Game::Up(frame + 4, 0) + Game::Up(frame + 4, 1);
}

}  // namespace

// What a player can do with the monsters of the sample game: in the meadow, in the book, and where two of them perform.
TEST(SampleCharacters, StandCallAreHurtFallAndPerform) {
    InstalledGame game;
    const auto tap = InstalledGame::Tap;
    // These frames and those in the pictures below depend on each other. If a step moves, its
    // pictures and all later steps have to move with it.
    const std::string trace =
        // The meadow: one tap too many on a monster, which falls
        InstalledGame::EnterAsNew(90) + tap(185, 278, 230) + tap(200, 278, 230) + tap(212, 278, 230) + tap(224, 278, 230) +
        // The book: turns its first monster, then the second one in its close-up
        tap(270, 666, 88) + Drag(300, 537, 230) + tap(315, 250, 425) + tap(330, 837, 463) + Drag(360, 667, 230) +
        InstalledGame::Key(375, "Escape") + InstalledGame::Key(390, "Escape") +
        // The clearing: "Pause", "Go on", round to the other side, closer, "Thank you!"
        tap(410, 186, 567) + tap(560, 510, 75) + tap(600, 510, 75) + Drag(652, 400, 400) + Drag(660, 400, 400) + Drag(668, 400, 400) +
        Drag(676, 400, 400) + Pinch(686) + tap(696, 830, 75) +
        // To the meadow, the pond, and the meadow again
        tap(800, 186, 680) + tap(850, 186, 680) + tap(910, 186, 680) +
        // Once more to the clearing, away from a song that is paused, and back to hear one to its end
        tap(970, 186, 567) + tap(1040, 510, 75) + tap(1060, 186, 680) + tap(1110, 186, 567) + tap(1170, 830, 75);
    const std::string script = game.Content() + "/listen.lua";
    // Logs a clip in the first frame in which it plays after one in which it didn't. A clip that
    // plays on gives one line, one that stops and starts again gives another, and two sources with
    // the same clip count as one.
    Files::Write(script, R"(
        StartCoroutine(function()
            local heard = {}
            while true do
                local sources, now = SceneObject.FindComponents(AudioSource), {}
                for i = 0, sources.Count - 1 do
                    local clip = sources[i].IsPlaying and sources[i].Clip
                    if clip then
                        now[clip.Name] = true
                        if not heard[clip.Name] then print('Heard: ' .. clip.Name) end
                    end
                end
                heard = now
                Yield()
            end
        end)
    )");
    // Pictures before a step are taken just ahead of it, as "book" at 299 for the drag at 300.
    // Those after it wait until the fingers are up: that drag ends at 306, "book turned" follows
    // at 309, and "zoomed" at 692 follows the pinch that ends at 690.
    const std::map<int, std::string> pictures = {
        {184, "meadow"},      {205, "hurt"},   {230, "falls"},  {262, "fallen"},      {268, "gone"},     {299, "book"},
        {309, "book turned"}, {325, "chosen"}, {359, "near"},   {370, "near turned"}, {440, "clearing"}, {530, "followed"},
        {598, "paused"},      {684, "turned"}, {692, "zoomed"}, {845, "back"},        {900, "pond"},     {960, "again"}};
    const std::string folder = BuildFolder + "/characters/";
    const auto play = [&](const std::string& player) {
        // The run goes on for 160 frames after the last tap at 1170, in which the last song has to
        // end.
        return game.Play(1330, trace, player, " --script " + script + InstalledGame::PicturesOf("characters/" + player, pictures));
    };
    const std::string log = play("one");

    ExpectInOrder(log, {"Pip, a Sproutling, has hatched.", "Heard: vo_sproutling_idle_02", "Pip has had enough", "Heard: vo_sproutling_die",
                        "Pip, a Sproutling, has hatched.", "Heard: SproutlingCall", "Heard: Song", "Heard: Song", "Heard: PebbletCall",
                        "The song is over.", "Heard: Song", "Heard: Song", "The song is over."});

    const auto see = [&](const char* name) { return Sight(folder + "one/" + name + ".png"); };
    EXPECT_GT(see("meadow").Eyes(FirstNest), 150);
    EXPECT_GT(see("hurt").Stars(FirstNest), 300);
    EXPECT_LT(see("hurt").Eyes(FirstNest), 50) << "they are shut";
    EXPECT_LT(see("fallen").Eyes(FirstNest), 50);
    EXPECT_GT(see("fallen").Sproutlings(FirstNest), 3000);
    // The limits for "fallen" and "gone" lie 1500 apart, so the two pictures can't both pass
    // unless the monster really vanishes from its nest.
    EXPECT_LT(see("gone").Sproutlings(FirstNest), 1500);
    EXPECT_GT(see("gone").Stars(FirstNest), 150);

    EXPECT_GT(see("book").Eyes(Stage), 400);
    EXPECT_EQ(see("book turned").Eyes(Stage), 0);
    EXPECT_GT(see("chosen").Pebblets(Stage), 10000);
    EXPECT_GT(see("near").Eyes(Screen), 1000);
    EXPECT_EQ(see("near turned").Eyes(Screen), 0);

    EXPECT_GT(see("clearing").Pebblets(RightHalf), 2000) << "on the right of the singer";
    EXPECT_GT(see("followed").Stars(Screen), 1000);
    EXPECT_LT(see("followed").Pebblets(Screen), 100) << "the camera looks at the singer alone";
    EXPECT_LT(see("paused").Pebblets(Screen), 100) << "it waits with the song";
    EXPECT_GT(see("turned").Pebblets(LeftHalf), 800);
    EXPECT_LT(see("turned").Pebblets(RightHalf), 100) << "from the other side";
    // Compares with the picture before the pinch, as a fixed limit would not show that the pinch
    // made the difference.
    EXPECT_GT(see("zoomed").Pebblets(LeftHalf), see("turned").Pebblets(LeftHalf) * 1.3);

    for (const char* later : {"back", "again"}) {
        // "meadow" was taken before the monster fell, so the nest has to be filled again. The
        // fallen one alone made a difference of more than 1500, which is beyond this tolerance.
        EXPECT_NEAR(see(later).Sproutlings(Meadow), see("meadow").Sproutlings(Meadow), 1000) << later;
        EXPECT_NEAR(see(later).Pebblets(Meadow), see("meadow").Pebblets(Meadow), 1000) << later;
    }
    EXPECT_LT(see("pond").Sproutlings(FirstNest), 100) << "nobody of the meadow has come along";

    EXPECT_EQ(play("two"), log);
    // Reads the pictures of the second run, so it has to come after play("two").
    for (const auto& [frame, name] : pictures)
        EXPECT_EQ(Files::ReadBytes(folder + "two/" + name + ".png"), Files::ReadBytes(folder + "one/" + name + ".png")) << name;
}

// On a square screen, the camera of the user interface stands elsewhere. Fingers reach the monsters on a page through this camera.
TEST(SampleCharacters, AreTurnedOnSquareScreensToo) {
    InstalledGame game;
    const std::string device = game.Content() + "/device", script = game.Content() + "/open.lua";
    Files::Write(device, R"({"ScreenWidth": 1000, "ScreenHeight": 1000})");
    // Presses buttons by their names, so only the two drags depend on positions on the screen. The
    // five seconds leave the first drag its time in the book before the close-up opens.
    Files::Write(script, R"(
        local function press(name) SceneObject.Find(name):GetComponent(Button).OnClick() end
        StartCoroutine(function()
            )" + std::string(InstalledGame::EntryScript) +
                             R"(
            WaitForSeconds(3)
            press('Things/Book')
            WaitForSeconds(5)
            press('Page/Closer')
        end)
    )");
    const std::string pictures = InstalledGame::PicturesOf("characters/square", {{218, "218"}, {240, "240"}, {318, "318"}, {340, "340"}});
    // Both drags stay on the screen, which is 1000 pixels wide: the first one ends at x = 980, the
    // second at 906.
    const std::string log =
        game.Play(341, Drag(220, 560, 500) + Drag(320, 486, 400), "one", " --script " + script + " --device " + device + pictures);
    ExpectNoError(log);
    const auto eyes = [&](int frame, const Area& area) {
        return Sight(BuildFolder + "/characters/square/" + ToText(frame) + ".png").Eyes(area);
    };
    const Area inBook{560, 400, 220, 220}, nearby{312, 330, 340, 340};
    // The eyes have to be seen before each drag, or finding none afterwards would prove nothing.
    EXPECT_GT(eyes(218, inBook), 150);
    EXPECT_EQ(eyes(240, inBook), 0);
    EXPECT_GT(eyes(318, nearby), 300);
    EXPECT_EQ(eyes(340, nearby), 0);
}
