/*
 * Leads a frame from drawing to the window or to a file. DrawFrame draws the screen if there is a
 * window, then saves the pictures that are due; ShowFrame later puts the finished picture into the
 * window. The window and the list of wanted pictures together decide in IsWatched whether
 * DrawAhead has anything to do. A GraphicsError ends in DrawFrame or DrawAhead, so their callers
 * go on without a picture.
 */
#include "engine/draw/Rendering.h"

#include "engine/base/Files.h"
#include "engine/device/Screen.h"
#include "engine/draw/CameraRender.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/GraphicsDevice.h"
#include "engine/draw/Texture2D.h"
#include "engine/frame/Clock.h"
#include "engine/log/Log.h"
#include "engine/object/SceneObject.h"

#include <map>
#include <string>
#include <utility>

namespace {

Rendering::Window* s_Window = nullptr;
std::map<int, std::string> s_Wanted;  // pictures of the screen to save: the file of each, by frame number

void SaveWanted() {
    // The map is sorted by frame, so the earliest is in front. In frame 12, the pictures for 10
    // and 12 are saved, and one for 15 waits.
    while (!s_Wanted.empty() && s_Wanted.begin()->first <= Clock::FrameCount()) {
        const auto [frame, file] = *s_Wanted.begin();
        try {
            Rendering::SavePicture(file);
        } catch (const FileError& error) {
            Log::Error(error.what());
        }
        // Also reached after a FileError: if the entry stayed, the loop would try the same file
        // without end.
        s_Wanted.erase(frame);
    }
}

}  // namespace

void Rendering::SetWindow(Window* window) {
    if (s_Window)
        GraphicsDevice::Close();  // its OpenGL context is the window's
    s_Window = window;
}

Rendering::Window* Rendering::GetWindow() { return s_Window; }

// There is one file for each frame: a second call with the same number replaces the first.
void Rendering::SavePictureOf(int frame, std::string file) { s_Wanted[frame] = std::move(file); }

bool Rendering::IsWatched() { return s_Window || !s_Wanted.empty(); }

const Rendering::Counts& Rendering::LastCounts() { return Drawing::ScreenCounts; }

void Rendering::DrawFrame() {
    try {
        Drawing::BeginFrame();
        if (s_Window)
            Drawing::DrawScreen();
        SaveWanted();
    } catch (const GraphicsError& error) {
        // The same error can come back with every frame, so it is logged only once in a run.
        static bool said = false;
        if (!std::exchange(said, true))
            Log::Error(std::string("Nothing can be drawn. ") + error.what());
    }
}

bool Rendering::DrawAhead() {
    try {
        return IsWatched() && CameraRender::DrawAhead();
    } catch (const GraphicsError&) {
        return false;  // DrawFrame logs that nothing can be drawn
    }
}

void Rendering::ShowFrame() {
    if (s_Window && Drawing::TakePicture()) {
        GraphicsDevice::Get().ShowOnWindow(*Drawing::ScreenPicture(), s_Window->Width(), s_Window->Height());
        s_Window->Present();
    }
}

void Rendering::SavePicture(const std::string& file) {
    // ReadPixels reads from the active render texture, so the screen takes its place for the
    // reading, and the earlier one is put back afterwards.
    const Ref<RenderTexture> active = RenderTexture::Active();
    RenderTexture::SetActive(nullptr);
    Texture2D* picture = new Texture2D(Screen::Width(), Screen::Height());
    picture->ReadPixels({0, 0, static_cast<float>(picture->Width()), static_cast<float>(picture->Height())}, 0, 0);
    RenderTexture::SetActive(active.Get());
    Files::Write(file, picture->EncodeToPng());
    DestroyNow(picture);
}
