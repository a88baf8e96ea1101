/*
 * Holds a picture as the bytes of its file, as decoded pixels, or as both. Pixels decodes the file
 * when the pixels are first needed; Preparation lets that happen earlier, apart from the texture.
 * Methods that change pixels empty m_File, since it no longer matches. They also note the changed
 * rows with MarkRows, and Apply adds these to the stale rows. SetPixel and ReadPixels leave the
 * call of Apply to their caller, so that many changes can be applied together.
 */
#include "engine/draw/Texture2D.h"

#include "engine/base/Errors.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/GraphicsDevice.h"
#include "engine/log/Log.h"
#include "engine/math/Math.h"
#include "engine/object/BuiltIn.h"
#include "engine/object/Class.h"
#include "engine/picture/Picture.h"

#include <algorithm>
#include <memory>
#include <tuple>

namespace {

void CheckSize(int width, int height) {
    if (width < 1 || height < 1 || width > Picture::MaxSize || height > Picture::MaxSize)
        throw RangeError("A picture can't be " + std::to_string(width) + " x " + std::to_string(height) +
                         " pixels; each side may have 1 to " + std::to_string(Picture::MaxSize) + ".");
}

// Ranges exclude their end, and equal ends mean an empty one. 5 to 6 and then 2 to 3 give 2 to 6,
// including the rows between. An empty range has to be 0 to 0 before something is added, because
// `to` can only grow.
void AddRange(int& from, int& to, int addedFrom, int addedTo) {
    if (addedFrom == addedTo)
        return;
    from = from == to ? addedFrom : std::min(from, addedFrom);
    to = std::max(to, addedTo);
}

Texture2D* MakePlain(const char* name, Color32 color) {
    auto* texture = new Texture2D(1, 1);
    texture->SetName(name);
    texture->SetPixels({color});
    texture->SetFilter(TextureFilter::Point);  // the cheapest to read
    return texture;
}

}  // namespace

Texture2D::Texture2D(int width, int height, TextureFormat format) : m_Format(format) {
    // Has to come before the allocation, which a negative or huge size would make fail in a less
    // clear way.
    CheckSize(width, height);
    m_Width = width;
    m_Height = height;
    m_Pixels.resize(std::size_t(width) * height);
    MarkRows(0, height);
    Apply();
}

bool Texture2D::LoadImage(std::string_view bytes) {
    if (!Picture::IsPicture(bytes))
        return false;
    Picture picture;
    try {
        // Decoded into a local object first: when this throws, the texture still has its old size
        // and pixels.
        picture = Picture::Decode(bytes);
    } catch (const FormatError& error) {
        Log::Warning("\"" + Name() + "\" stays as it was. " + error.what());
        return false;
    }
    // Otherwise the saved field "File" would still contain the previous picture.
    m_File.clear();
    m_Width = picture.Width;
    m_Height = picture.Height;
    m_Pixels = std::move(picture.Pixels);
    MarkRows(0, m_Height);
    Apply();
    return true;
}

std::string Texture2D::EncodeToPng() const { return Picture::EncodePng(m_Width, m_Height, Pixels()); }

namespace {

constexpr int SquareSize = 4;
// Rounds up, so that a rest at the edge gets a square of its own: 10 pixels make 3 squares.
int SquaresIn(int pixels) { return (pixels + SquareSize - 1) / SquareSize; }

// Returns for each square of the picture, row by row, whether `hasPixel` accepts the opacity of any of its pixels.
std::vector<bool> FindSquares(const Picture& picture, auto hasPixel) {
    // Squares at the right and upper edges may be cut off by the picture's size. The search ends
    // at the first pixel that is accepted.
    const auto hasAny = [&](int left, int bottom) {
        for (int y = bottom; y < std::min(bottom + SquareSize, picture.Height); ++y)
            for (int x = left; x < std::min(left + SquareSize, picture.Width); ++x)
                if (hasPixel(picture.Pixels[std::size_t(y) * picture.Width + x].a))
                    return true;
        return false;
    };
    std::vector<bool> found;
    found.reserve(std::size_t(SquaresIn(picture.Width)) * SquaresIn(picture.Height));
    for (int y = 0; y < picture.Height; y += SquareSize)
        for (int x = 0; x < picture.Width; x += SquareSize)
            found.push_back(hasAny(x, y));
    return found;
}

}  // namespace

// The result of decoding a file. It is made from the bytes alone and doesn't touch a texture, so
// Preparation can create it before the texture takes it.
struct Texture2D::Decoded {
    std::vector<Color32> Pixels;
    std::vector<bool> FilledSquares, SolidSquares;

    explicit Decoded(const std::string& file) {
        Picture picture = Picture::Decode(file);
        FilledSquares = FindSquares(picture, [](int opacity) { return opacity > 0; });
        // Looks for squares with any pixel that isn't fully opaque. Flipping the answers leaves
        // true just for those where each pixel has an opacity of 255.
        SolidSquares = FindSquares(picture, [](int opacity) { return opacity < 255; });
        SolidSquares.flip();
        Pixels = std::move(picture.Pixels);
    }
};

void Texture2D::Take(Decoded decoded) const {
    m_Pixels = std::move(decoded.Pixels);
    m_FilledSquares = std::move(decoded.FilledSquares);
    m_SolidSquares = std::move(decoded.SolidSquares);
}

// Empty pixels mean that the file isn't decoded yet, as a picture has at least one pixel. A
// damaged file makes this throw a FormatError, which Sprite::FilledPart catches.
std::span<const Color32> Texture2D::Pixels() const {
    if (m_Pixels.empty())
        Take(Decoded(m_File));
    return m_Pixels;
}

Rect Texture2D::FilledPart(const Rect& pixels) const {
    if (m_FilledSquares.empty())
        Pixels();  // decodes the file, which fills m_FilledSquares; the device is about to need the pixels anyway
    // The last square is included in the search. An edge exactly at pixel 8 leads to square 2,
    // which starts there; the result is cut to the rectangle again at the end.
    const auto squareAt = [](float pixel, int size) { return std::clamp(Math::TruncateToInt(pixel) / SquareSize, 0, SquaresIn(size) - 1); };
    const int firstRow = squareAt(pixels.y, m_Height), lastRow = squareAt(pixels.Top(), m_Height);
    const int firstColumn = squareAt(pixels.x, m_Width), lastColumn = squareAt(pixels.Right(), m_Width);
    // Start values beyond the opposite ends, so that the first filled square sets all four. If
    // `top` is still -1 afterwards, nothing was filled.
    int left = lastColumn + 1, right = -1, bottom = lastRow + 1, top = -1;
    for (int row = firstRow; row <= lastRow; ++row)
        for (int column = firstColumn; column <= lastColumn; ++column)
            if (m_FilledSquares[std::size_t(row) * SquaresIn(m_Width) + column]) {
                left = std::min(left, column);
                right = std::max(right, column);
                bottom = std::min(bottom, row);
                // Rows are visited upwards, so the latest one is the highest.
                top = row;
            }
    if (top < 0)
        return {pixels.x, pixels.y, 0, 0};
    // Texture filtering reaches one pixel further.
    const auto edge = [](int square, int further) { return static_cast<float>(square * SquareSize + further); };
    // Filled columns 2 to 3 cover pixels 8 to 15, which gives edges at 7 and 17, unless the
    // rectangle ends sooner.
    return Rect::FromCorners({std::max(pixels.x, edge(left, -1)), std::max(pixels.y, edge(bottom, -1))},
                             {std::min(pixels.Right(), edge(right + 1, 1)), std::min(pixels.Top(), edge(top + 1, 1))});
}

// Takes texture coordinates, unlike FilledPart. False can also mean "not known": a file that isn't
// decoded yet is not decoded for this question.
bool Texture2D::IsSolid(const Rect& part) const {
    if (this == White())
        return true;
    if (!HasLastingGaps() || m_SolidSquares.empty())
        return false;
    // Texture filtering reaches one pixel further.
    const auto squareAt = [](float pixel, int size) { return Math::Clamp(Math::TruncateToInt(pixel), 0, size - 1) / SquareSize; };
    const float width = static_cast<float>(m_Width), height = static_cast<float>(m_Height);
    // In a texture 64 wide, a part from 0.25 to 0.5 reaches from pixel 15 to 33 with the extra
    // pixel, so columns 3 to 8 all have to be solid.
    const int right = squareAt(part.Right() * width + 1, m_Width), top = squareAt(part.Top() * height + 1, m_Height);
    for (int row = squareAt(part.y * height - 1, m_Height); row <= top; ++row)
        for (int column = squareAt(part.x * width - 1, m_Width); column <= right; ++column)
            if (!m_SolidSquares[std::size_t(row) * SquaresIn(m_Width) + column])
                return false;
    return true;
}

// For changes in place. The file has to be decoded before it is cleared, or the old pixels would
// be lost. Callers mark the rows they write.
std::vector<Color32>& Texture2D::WritablePixels() {
    Pixels();
    m_File.clear();
    return m_Pixels;
}

void Texture2D::MarkRows(int from, int to) { AddRange(m_WrittenFrom, m_WrittenTo, from, to); }

void Texture2D::Apply() {
    // Adds to the stale rows instead of replacing them, so several calls in a row lose nothing.
    AddRange(m_StaleFrom, m_StaleTo, m_WrittenFrom, m_WrittenTo);
    m_WrittenFrom = m_WrittenTo = 0;
}

// Places outside give the nearest pixel of the edge, so x = -3 reads column 0. SetPixel ignores
// such places instead.
Color Texture2D::GetPixel(int x, int y) const {
    x = Math::Clamp(x, 0, m_Width - 1);
    y = Math::Clamp(y, 0, m_Height - 1);
    return Pixels()[std::size_t(y) * m_Width + x];
}

void Texture2D::SetPixel(int x, int y, const Color& color) {
    if (x < 0 || y < 0 || x >= m_Width || y >= m_Height)
        return;
    WritablePixels()[std::size_t(y) * m_Width + x] = Fitting(color);
    MarkRows(y, y + 1);
}

void Texture2D::SetPixels(std::vector<Color32> pixels) {
    if (pixels.size() != std::size_t(m_Width) * m_Height)
        throw RangeError("\"" + Name() + "\" has " + std::to_string(std::size_t(m_Width) * m_Height) + " pixels, not " +
                         std::to_string(pixels.size()) + ".");
    m_File.clear();
    m_Pixels = std::move(pixels);
    MarkRows(0, m_Height);
    Apply();
}

void Texture2D::SetPixels(int x, int y, int width, int height, std::span<const Color32> pixels) {
    // Compares with m_Width - x because x + width could overflow. The tests for negative values
    // come first, which keeps the subtraction in range.
    if (x < 0 || y < 0 || width < 0 || height < 0 || width > m_Width - x || height > m_Height - y ||
        pixels.size() != std::size_t(width) * height)
        throw RangeError("These pixels don't fit into \"" + Name() + "\".");
    std::vector<Color32>& own = WritablePixels();
    for (int row = 0; row < height; ++row)
        std::copy_n(pixels.data() + std::size_t(row) * width, width, own.data() + std::size_t(y + row) * m_Width + x);
    MarkRows(y, y + height);
    Apply();
}

// The old picture is not scaled or kept: all pixels are reset.
void Texture2D::Resize(int width, int height) {
    CheckSize(width, height);
    m_File.clear();
    m_Width = width;
    m_Height = height;
    m_Pixels.assign(std::size_t(width) * height, Color32{});
    MarkRows(0, height);
    Apply();
}

void Texture2D::ReadPixels(const Rect& from, int toX, int toY) {
    const int x = Math::TruncateToInt(from.x), y = Math::TruncateToInt(from.y);
    // In 64 bits, since scripts may give any place.
    const auto width = static_cast<int>(std::min<std::int64_t>(Math::TruncateToInt(from.width), std::int64_t(m_Width) - toX));
    // Cuts off only what would go beyond the upper edge, as the line above does for the right one.
    // With toX = -10 and a texture 100 wide, up to 110 columns are read, and the first 10 are
    // skipped below.
    const auto height = static_cast<int>(std::min<std::int64_t>(Math::TruncateToInt(from.height), std::int64_t(m_Height) - toY));
    if (width <= 0 || height <= 0)
        return;
    std::vector<Color32>& own = WritablePixels();
    Drawing::ReadActive(x, y, width, height, [&](int column, int row, const Color32* pixels, int count) {
        const int targetRow = toY + row;
        if (targetRow < 0 || targetRow >= m_Height)
            return;
        for (int i = 0; i < count; ++i)
            if (const int targetColumn = toX + column + i; targetColumn >= 0 && targetColumn < m_Width)
                own[std::size_t(targetRow) * m_Width + targetColumn] = Fitting(pixels[i]);
    });
    // Marks all rows, even if fewer were written.
    MarkRows(0, m_Height);
}

Texture2D* Texture2D::White() {
    static BuiltIn<Texture2D> texture([] { return MakePlain("White", {255, 255, 255, 255}); });
    return texture.Get();
}

Texture2D* Texture2D::Black() {
    static BuiltIn<Texture2D> texture([] { return MakePlain("Black", {0, 0, 0, 255}); });
    return texture.Get();
}

// Runs after the fields are read. It takes only the size from the file and leaves decoding to the
// first use. Pixels, squares and marks of an earlier picture are dropped, and the whole height
// becomes stale.
void Texture2D::TakeFile() {
    std::tie(m_Width, m_Height) = Picture::SizeOf(m_File);
    m_Pixels.clear();
    m_FilledSquares.clear();
    m_SolidSquares.clear();
    m_StaleFrom = m_WrittenFrom = m_WrittenTo = 0;
    m_StaleTo = m_Height;
}

// Returns work in two steps: the outer function decodes its own copy of the file, and the function
// it returns hands the result to the texture. The shared pointer spares copying the pixels when
// that function is copied. There is nothing to prepare without a file.
std::function<std::function<void()>()> Texture2D::Preparation() const {
    if (m_File.empty() || !Rendering::IsWatched())
        return nullptr;
    return [file = m_File, self = Ref(const_cast<Texture2D*>(this))]() -> std::function<void()> {
        auto decoded = std::make_shared<Decoded>(file);
        return [self, decoded] {
            if (self)
                self->TakeAhead(std::move(*decoded));
        };
    };
}

void Texture2D::TakeAhead(Decoded decoded) {
    if (m_File.empty() || !m_Pixels.empty())
        return;  // changed or decoded meanwhile
    // m_File stays, so if the device fails and the pixels are dropped, Pixels can decode them
    // again.
    Take(std::move(decoded));
    try {
        GraphicsDevice::Get().Take(*this);
    } catch (const GraphicsError&) {
        m_Pixels = {};  // not needed, as nothing can be drawn. Rendering::DrawFrame logs that, but not always the reason
    }
}

static const Class<TextureFormat> s_Format("TextureFormat");

const Class<Texture2D> Texture2D::s_Class("Texture2D", [](Builder<Texture2D>& c) {
    c.Base<Texture>();
    // The size isn't saved with it, since TakeFile gets it from these bytes.
    c.Saved("File", &Texture2D::m_File);
    c.MadeFrom(".png .jpg .jpeg", "File");
    c.AfterRead<&Texture2D::TakeFile>();
    c.New<int, int>();
    c.New<int, int, TextureFormat>();
    c.Property("White", &Texture2D::White);
    c.Property("Black", &Texture2D::Black);
    c.Function("LoadImage", &Texture2D::LoadImage);
    c.Function("EncodeToPng", &Texture2D::EncodeToPng);
    c.Function("GetPixel", &Texture2D::GetPixel);
    c.Function("SetPixel", &Texture2D::SetPixel);
    c.Function("Resize", &Texture2D::Resize);
    c.Function("ReadPixels", &Texture2D::ReadPixels);
    c.Function("Apply", &Texture2D::Apply);
});
