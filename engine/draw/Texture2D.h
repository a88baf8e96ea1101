#pragma once

#include "engine/draw/Texture.h"
#include "engine/math/Color32.h"
#include "engine/math/Rect.h"

#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

enum class TextureFormat : int { Rgb24 = 3, Rgba32 = 4 };

// A picture: its pixels can be read and written. Rows go from the bottom up.
class Texture2D : public Texture {
public:
    Texture2D() : Texture2D(1, 1) {}
    // White. Without opacity, everything written to it becomes opaque. Throws RangeError when no device could hold it.
    Texture2D(int width, int height, TextureFormat format = TextureFormat::Rgba32);

    int Width() const override { return m_Width; }
    int Height() const override { return m_Height; }

    // Takes size and pixels from a PNG or JPEG file's bytes. False, and nothing changed, when they are no such picture.
    bool LoadImage(std::string_view bytes);
    std::string EncodeToPng() const;

    // Coordinates outside are moved to the nearest edge when reading, and ignored when writing.
    Color GetPixel(int x, int y) const;
    void SetPixel(int x, int y, const Color& color);
    std::span<const Color32> Pixels() const;
    // Of the whole picture; throws RangeError when the count is another one.
    void SetPixels(std::vector<Color32> pixels);
    // A part of it, for atlases that grow: only this part goes to the device again.
    void SetPixels(int x, int y, int width, int height, std::span<const Color32> pixels);
    void Resize(int width, int height);  // white again

    // Whether its empty parts stay empty however it is drawn: it is as its file says, and nothing is mixed in from far away.
    bool HasLastingGaps() const { return !m_File.empty() && m_Filter != TextureFilter::Trilinear && m_Wrap == TextureWrap::Clamp; }
    // Of a rectangle in such a picture, what one can see something in.
    Rect FilledPart(const Rect& pixels) const;

    // Whether nothing can be seen through this part of it, from 0 to 1, however it is drawn.
    bool IsSolid(const Rect& part) const;

    // What was written by pixel shows from now on.
    void Apply();

    // Copies a rectangle of the active render texture, or of the screen as it looks now, to a place in this one. Origin
    // bottom left; what lies outside either is left out.
    void ReadPixels(const Rect& from, int toX, int toY);

    // What its first use would have to wait for: work for any thread, which gives what the main thread is to do then. None when
    // there is nothing to decode, or nobody to look.
    std::function<std::function<void()>()> Preparation() const;

    static Texture2D* White();
    static Texture2D* Black();

private:
    friend class GraphicsDevice;

    static const Class<Texture2D> s_Class;

    Color32 Fitting(Color32 color) const { return m_Format == TextureFormat::Rgb24 ? Color32{color.r, color.g, color.b} : color; }

    void TakeFile();
    struct Decoded;
    void Take(Decoded decoded) const;
    void TakeAhead(Decoded decoded);
    std::vector<Color32>& WritablePixels();
    void MarkRows(int from, int to);

    int m_Width, m_Height;
    TextureFormat m_Format = TextureFormat::Rgba32;
    // A picture that came from a file is decoded when somebody needs its pixels, and again if need be: most are only
    // ever needed once, by the device.
    std::string m_File;
    mutable std::vector<Color32> m_Pixels;
    mutable std::vector<bool> m_FilledSquares, m_SolidSquares;  // known since it was decoded first
    // Rows that differ from the device's, and rows that will when Apply is called.
    int m_StaleFrom = 0, m_StaleTo = 0;
    int m_WrittenFrom = 0, m_WrittenTo = 0;
    int m_DeviceWidth = 0, m_DeviceHeight = 0;
};
