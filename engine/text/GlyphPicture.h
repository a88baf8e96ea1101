#pragma once

#include "engine/draw/Texture2D.h"

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

// The picture that a font draws its characters into. Grows, and begins anew when it can't: each time there is another
// texture, and the old one stays as it was for those who still show it. Internal to this folder.
class GlyphPicture {
public:
    static constexpr int FirstSize = 512, LargestSize = 2048;

    struct Place {
        int X, Y;
    };
    // Puts opacities there, rows from the bottom up. None when it is too large for any picture.
    std::optional<Place> Add(int width, int height, std::span<const std::uint8_t> opacity);

    Texture2D* GetTexture();
    // Counts how often it began anew; whatever was put into it in an earlier round is gone.
    std::uint16_t Round() const { return m_Round; }

private:
    struct Row {
        int Y, Height, Used;
    };
    std::optional<Place> FindPlace(int width, int height);
    void MakeRoom();
    void Replace(int width, int height);

    Keep<Texture2D> m_Texture;
    int m_Width = 0, m_Height = 0;  // that it was made with
    std::vector<Row> m_Rows;
    std::uint16_t m_Round = 1;
};
