#pragma once

#include "engine/draw/Texture2D.h"

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

// The texture that a font draws its glyphs into. When it is full, it grows, and at the largest size it starts again
// empty. Both make a new texture: the old one stays as it was for texts that still show it. Internal to this folder.
class GlyphPicture {
public:
    static constexpr int FirstSize = 512, LargestSize = 2048;

    struct Place {
        int X, Y;
    };
    // Adds a glyph of these opacities, in rows from the bottom up. None when it is too large for any texture.
    std::optional<Place> Add(int width, int height, std::span<const std::uint8_t> opacity);

    Texture2D* GetTexture();
    // The number of the present round: 1 at first, and one more each time the texture starts again empty. Places from an earlier
    // round are invalid.
    std::uint16_t Round() const { return m_Round; }

private:
    struct Row {
        int Y, Height, Used;
    };
    std::optional<Place> FindPlace(int width, int height);
    void MakeRoom();
    void Replace(int width, int height);

    Keep<Texture2D> m_Texture;
    int m_Width = 0, m_Height = 0;  // of m_Texture when it was made: scripts may resize it
    std::vector<Row> m_Rows;
    std::uint16_t m_Round = 1;
};
