/*
 * Checks how PNG and JPEG bytes become pixels, and how a sprite finds its part of a texture. Two
 * helpers encode tiny pictures in memory, so that no files on disk are needed. The tests feed
 * these bytes, whole, cut short or altered, to Picture::Decode and Texture2D::LoadImage. Decode
 * answers damage with a FormatError, while LoadImage returns false and leaves the texture's size
 * as it was.
 */
#include "engine/base/Errors.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/Texture2D.h"
#include "engine/picture/Picture.h"

#include <gmock/gmock.h>

#include <cstdio>
#include <cstdlib>
#include <jpeglib.h>
#include <random>

namespace {

// 3 x 2 pixels: the lower row red, the upper one green.
std::string SmallPng() {
    // Rows are given from the bottom up: entries 0 to 2 are the lower row, and the resize appends
    // the upper one.
    std::vector<Color32> pixels(3, {255, 0, 0});
    pixels.resize(6, {0, 255, 0});
    return Picture::EncodePng(3, 2, pixels);
}

// 8 x 8, the upper half white, the lower half black.
std::string SmallJpeg(bool getsSharper = false) {
    jpeg_compress_struct info{};
    jpeg_error_mgr errors{};
    info.err = jpeg_std_error(&errors);
    jpeg_create_compress(&info);
    unsigned char* bytes = nullptr;
    unsigned long size = 0;
    // libjpeg allocates this buffer and may replace it while it grows. The pointer and size are
    // final after jpeg_finish_compress, and the caller has to free the buffer.
    jpeg_mem_dest(&info, &bytes, &size);
    info.image_width = info.image_height = 8;
    info.input_components = 3;
    info.in_color_space = JCS_RGB;
    jpeg_set_defaults(&info);
    // Progressive mode splits the picture into several scans. It must be chosen after
    // jpeg_set_defaults, which would set it back to a single scan.
    if (getsSharper)
        jpeg_simple_progression(&info);
    jpeg_start_compress(&info, TRUE);
    for (int y = 0; y < 8; ++y) {
        // 24 bytes are 8 pixels of 3 channels. JPEG rows run from the top down, so rows 0 to 3 are
        // the white half.
        std::vector<unsigned char> row(24, y < 4 ? 255 : 0);
        JSAMPROW rows[] = {row.data()};
        jpeg_write_scanlines(&info, rows, 1);
    }
    jpeg_finish_compress(&info);
    jpeg_destroy_compress(&info);
    const std::string file(reinterpret_cast<char*>(bytes), size);
    std::free(bytes);
    return file;
}

}  // namespace

TEST(Picture, ComesWithItsSizeAndTheRightWayUp) {
    Texture2D texture(1, 1);
    ASSERT_TRUE(texture.LoadImage(SmallPng()));
    EXPECT_EQ(std::pair(texture.Width(), texture.Height()), std::pair(3, 2));
    EXPECT_EQ(texture.GetPixel(0, 0), (Color{1, 0, 0, 1}));
    EXPECT_EQ(texture.GetPixel(2, 1), (Color{0, 1, 0, 1}));
    ASSERT_TRUE(texture.LoadImage(SmallJpeg()));
    EXPECT_EQ(std::pair(texture.Width(), texture.Height()), std::pair(8, 8));
    // JPEG loses some precision, hence limits instead of exact colours. Row 1 from the bottom is
    // row 6 of the file, which is black.
    EXPECT_LT(texture.GetPixel(4, 1).g, 0.1f);
    EXPECT_GT(texture.GetPixel(4, 6).g, 0.9f);
    EXPECT_EQ(Picture::SizeOf(SmallJpeg()), std::pair(8, 8));
}

TEST(Picture, HasNoDarkRimWhereItIsEmpty) {
    const Color32 red{255, 0, 0}, empty{0, 0, 0, 0};
    const Picture picture = Picture::Decode(Picture::EncodePng(4, 1, std::vector<Color32>{red, empty, empty, empty}));
    // Pixel 1 went in as transparent black and comes back with the red of its neighbour, still
    // with alpha 0. Filtering between the two then mixes in no black. Pixel 3 had no coloured
    // neighbour and stays as it was.
    EXPECT_EQ(picture.Pixels[1], (Color32{255, 0, 0, 0}));
    EXPECT_EQ(picture.Pixels[3], empty);
}

TEST(Picture, LeavesTheTextureAloneWhenItIsNone) {
    Texture2D texture(2, 2);
    for (const std::string& bytes : {std::string(), std::string("no picture"), SmallPng().substr(0, 40), SmallJpeg().substr(0, 200)})
        EXPECT_FALSE(texture.LoadImage(bytes));
    EXPECT_EQ(texture.Width(), 2);
}

// Whatever the bytes are, the result is a picture or an error.
TEST(Picture, SurvivesDamage) {
    // The fixed seed repeats the same damage in each run, so a failure can be reproduced.
    std::mt19937 random(1);
    for (const std::string& good : {SmallPng(), SmallJpeg()})
        for (int round = 0; round < 3000; ++round) {
            std::string bytes = good;
            for (int i = 0; i < 1 + round % 4; ++i)
                bytes[random() % bytes.size()] = static_cast<char>(random());
            // Every fifth round also cuts the file, possibly down to nothing, since the remainder
            // can be 0.
            if (round % 5 == 0)
                bytes.resize(random() % bytes.size());
            // An exception of another type isn't caught here and fails the test.
            try {
                const Picture picture = Picture::Decode(bytes);
                EXPECT_EQ(picture.Pixels.size(), std::size_t(picture.Width) * picture.Height);
            } catch (const FormatError&) {
            }
        }
}

// A damaged or hostile JPEG file can have thousands of scans of a few bytes. For each scan, the decoder goes through the whole picture.
TEST(Picture, HasNoThousandsOfScans) {
    const std::string plain = SmallJpeg(true), mark = "\xff\xda";
    // The first scan is taken to run from its marker to the next 0xff byte. Searching from first +
    // 2 skips the marker itself.
    const std::size_t first = plain.find(mark), end = plain.find('\xff', first + 2);
    const auto with = [&](int scans) {
        std::string file = plain;
        for (; scans; --scans)
            file.insert(first, plain.substr(first, end - first));
        return file;
    };
    // Repeating a scan 50 times changes no pixel and is still accepted, so the decoder's limit
    // must lie between that and 1000 extra scans.
    EXPECT_EQ(Picture::Decode(with(50)).Pixels, Picture::Decode(plain).Pixels);
    EXPECT_THROW(Picture::Decode(with(1000)), FormatError);
}

TEST(Picture, RefusesAbsurdSizesBeforeTakingMemory) {
    std::string bytes = SmallPng();
    // The width follows 8 bytes of signature, 4 of length and 4 of chunk type. It was 3 and
    // becomes 0x7f000003, more than two thousand million.
    bytes[16] = 0x7f;  // the width's highest byte; the header's check sum is wrong now as well
    EXPECT_THROW(Picture::Decode(bytes), FormatError);
    EXPECT_THROW(Texture2D(1 << 20, 1 << 20), RangeError);
    EXPECT_THROW(Texture2D(0, 5), RangeError);
}

TEST(Sprite, KnowsItsPlaceInThePicture) {
    Texture2D texture(200, 100);
    // The rectangle starts at 50 of 200 pixels, so its left edge is at 0.25. The borders of 10 and
    // 20 pixels put the inner edges at 60 / 200 = 0.3 and 130 / 200 = 0.65. At 50 pixels a unit,
    // 100 pixels are 2 units wide.
    const Sprite sprite(&texture, {50, 25, 100, 50}, {0, 1}, 50, {10, 5, 20, 5});
    EXPECT_EQ(sprite.OuterUv(), (Rect{0.25f, 0.25f, 0.5f, 0.5f}));
    EXPECT_FLOAT_EQ(sprite.InnerUv().x, 0.3f);
    EXPECT_FLOAT_EQ(sprite.InnerUv().Right(), 0.65f);
    EXPECT_FLOAT_EQ(sprite.Size().x, 2);
    // An empty rectangle stands for the whole texture.
    EXPECT_EQ(Sprite(&texture, {}).PixelRect(), (Rect{0, 0, 200, 100}));
}
