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

// A picture: its pixels can be read and written. Rows go from the bottom up. In scripts, Texture2D.New takes width and height.
class Texture2D : public Texture {
public:
    Texture2D() : Texture2D(1, 1) {}
    // All pixels are white. With the format Rgb24, SetPixel and ReadPixels make what they write opaque. Throws RangeError
    // unless each side has 1 to Picture::MaxSize pixels.
    Texture2D(int width, int height, TextureFormat format = TextureFormat::Rgba32);

    int Width() const override { return m_Width; }
    int Height() const override { return m_Height; }

    // Takes size and pixels from a PNG or JPEG file's bytes. Returns false, and changes nothing, if they can't be decoded.
    bool LoadImage(std::string_view bytes);
    std::string EncodeToPng() const;  // returns the bytes of a PNG file

    // Coordinates outside are moved to the nearest edge when reading, and ignored when writing.
    Color GetPixel(int x, int y) const;
    void SetPixel(int x, int y, const Color& color);  // seen after Apply
    std::span<const Color32> Pixels() const;
    // Replaces all pixels of the picture; throws RangeError when there are too few or too many.
    void SetPixels(std::vector<Color32> pixels);
    // Replaces a part of the picture, for atlases that grow: only these rows are sent to the device again. Throws RangeError
    // when the part reaches beyond the picture's edges, or when there are too few or too many pixels for it.
    void SetPixels(int x, int y, int width, int height, std::span<const Color32> pixels);
    void Resize(int width, int height);  // makes all pixels white

    // Whether transparent parts stay transparent at whatever size the picture is drawn: it is still as in its file, and texture
    // filtering only mixes in neighbouring pixels.
    bool HasLastingGaps() const { return !m_File.empty() && m_Filter != TextureFilter::Trilinear && m_Wrap == TextureWrap::Clamp; }
    // For a picture with HasLastingGaps: the part of a rectangle in which there is something to see, in pixels. Throws
    // FormatError if the picture's file is damaged.
    Rect FilledPart(const Rect& pixels) const;

    // Whether this part of the picture, in texture coordinates, is certain to be opaque at whatever size it is drawn. Always
    // true for White. Other pictures need HasLastingGaps for that, and their file must have been decoded: else false.
    bool IsSolid(const Rect& part) const;

    // Shows what SetPixel and ReadPixels have written since the last call.
    void Apply();

    // Copies a rectangle of the active render texture, or of the screen if none is active, to a place in this picture. The
    // origin is bottom left. Pixels that the source doesn't have, or that lie beyond this picture's edges, are left out. The copy
    // is shown after the next Apply.
    void ReadPixels(const Rect& from, int toX, int toY);

    // Prepares the first use of a picture that was loaded from a file. Returns a function that decodes the file, on any
    // thread, and then returns another function, which has to be called on the main thread and sends the pixels to the
    // graphics device. Null when there is nothing to decode, or while Rendering::IsWatched is false.
    std::function<std::function<void()>()> Preparation() const;

    static Texture2D* White();  // a single white pixel
    static Texture2D* Black();  // a single black pixel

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
    // The bytes of a PNG or JPEG file. They are decoded whenever the pixels are needed but not in memory: mostly only
    // once, to send them to the device.
    std::string m_File;
    mutable std::vector<Color32> m_Pixels;
    mutable std::vector<bool> m_FilledSquares, m_SolidSquares;  // see FindSquares; filled when the file is first decoded
    // Rows that differ from the device's, and rows that will when Apply is called.
    int m_StaleFrom = 0, m_StaleTo = 0;
    int m_WrittenFrom = 0, m_WrittenTo = 0;
    int m_DeviceWidth = 0, m_DeviceHeight = 0;
};
