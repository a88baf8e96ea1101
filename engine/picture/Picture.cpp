/*
 * Turns the bytes of PNG and JPEG files into RGBA pixels, and such pixels into the bytes of a PNG
 * file. The first bytes choose the library. For each format, a small struct reads the header and
 * owns the library's state: SizeOf stops there, while Decode goes on to size the buffer and read
 * the rows into it. CheckSize runs in between, so that no buffer is made for an oversized claim.
 * libpng reports errors by its return value, libjpeg through callbacks that jump; both end as
 * FormatError.
 */
#include "engine/picture/Picture.h"

#include "engine/base/Errors.h"

#include <png.h>

#include <algorithm>
#include <csetjmp>
#include <cstdio>
#include <jerror.h>
#include <jpeglib.h>

namespace {

constexpr std::string_view PngStart = "\x89PNG\r\n\x1a\n";
constexpr std::string_view JpegStart = "\xff\xd8\xff";

// Later arithmetic relies on these limits: at most 8192 * 8192 pixels of 4 bytes are 268435456
// bytes, and both sides fit an int.
void CheckSize(std::uint64_t width, std::uint64_t height) {
    if (width == 0 || height == 0 || width > Picture::MaxSize || height > Picture::MaxSize)
        throw FormatError("The picture is " + std::to_string(width) + " x " + std::to_string(height) + " pixels; each side may have 1 to " +
                          std::to_string(Picture::MaxSize) + ".");
}

// A PNG file of which the header has been read.
struct PngFile {
    png_image Image{};

    explicit PngFile(std::string_view bytes) {
        Image.version = PNG_IMAGE_VERSION;
        if (!png_image_begin_read_from_memory(&Image, bytes.data(), bytes.size()))
            throw FormatError(std::string("The PNG picture can't be read: ") + Image.message);
        try {
            CheckSize(Image.width, Image.height);
        } catch (...) {
            // A constructor that throws gets no destructor call, so the state that libpng has
            // allocated by now must be freed here.
            png_image_free(&Image);
            throw;
        }
    }
    ~PngFile() { png_image_free(&Image); }
    PngFile(const PngFile&) = delete;
};

// Gives transparent pixels the colour of the visible pixels beside them; they stay transparent. Painting programs often
// store transparent pixels as black: when a picture is drawn scaled, filtering would mix that into its edge, as a dark rim.
void SpreadColorsIntoEmptyPixels(Picture& picture) {
    const int width = picture.Width, height = picture.Height;
    Color32* const pixels = picture.Pixels.data();
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            // Working in place is fine: a filled pixel keeps an opacity of 0, so it never serves
            // as a source for the next one. Colours therefore spread by one pixel only, whatever
            // the order.
            Color32& empty = pixels[std::size_t(y) * width + x];
            if (empty.a)
                continue;
            int red = 0, green = 0, blue = 0, count = 0;
            for (int row = std::max(y - 1, 0); row <= std::min(y + 1, height - 1); ++row)
                for (int column = std::max(x - 1, 0); column <= std::min(x + 1, width - 1); ++column)
                    if (const Color32 beside = pixels[std::size_t(row) * width + column]; beside.a) {
                        red += beside.r;
                        green += beside.g;
                        blue += beside.b;
                        ++count;
                    }
            // The plain average, rounded down: two visible neighbours with red 200 and 101 give
            // 150. Without visible neighbours the pixel keeps its colour.
            if (count)
                empty = {static_cast<std::uint8_t>(red / count), static_cast<std::uint8_t>(green / count),
                         static_cast<std::uint8_t>(blue / count), 0};
        }
}

Picture DecodePng(std::string_view bytes) {
    PngFile file(bytes);
    png_image& image = file.Image;
    Picture picture{static_cast<int>(image.width), static_cast<int>(image.height), {}};
    picture.Pixels.resize(std::size_t(image.width) * image.height);
    // Must be read before the next line replaces the file's format with the wanted one.
    const bool hasOpacity = image.format & PNG_FORMAT_FLAG_ALPHA;
    image.format = PNG_FORMAT_RGBA;
    // A negative stride makes libpng put the top row last in the buffer. It counts components, 4 a
    // pixel: a width of 3 gives -12.
    const int rowFromTheBottomUp = -static_cast<int>(image.width) * 4;
    if (!png_image_finish_read(&image, nullptr, picture.Pixels.data(), rowFromTheBottomUp, nullptr))
        throw FormatError(std::string("The PNG picture is damaged: ") + image.message);
    if (hasOpacity)
        SpreadColorsIntoEmptyPixels(picture);
    return picture;
}

// A progressive JPEG usually has about ten scans. Each takes the time of a whole picture, however few bytes it has: a
// hostile file with thousands would block the game.
constexpr int MostJpegScans = 100;

// On an error, the callbacks below return from libjpeg to ReadJpegHeader or ReadJpegRows by longjmp. That runs no destructors, so
// none of these functions may have local objects that need one.
struct JpegErrors {
    // Must stay the first member: the callbacks get a pointer to it and cast that to JpegErrors.
    jpeg_error_mgr Base;
    std::jmp_buf Leave;
    char Text[JMSG_LENGTH_MAX];
};

// Replaces libjpeg's default handler, which would end the process. The text is formatted before
// the jump, while the details of the error are still at hand.
[[noreturn]] void LeaveJpeg(j_common_ptr info) {
    auto* errors = reinterpret_cast<JpegErrors*>(info->err);
    info->err->format_message(info, errors->Text);
    std::longjmp(errors->Leave, 1);
}

// Makes a warning an error if the file or its compressed data ends early, or has an invalid Huffman code. Ignores other warnings.
void JudgeJpegWarning(j_common_ptr info, int level) {
    const int code = info->err->msg_code;
    if (level < 0 && (code == JWRN_JPEG_EOF || code == JWRN_HIT_MARKER || code == JWRN_HUFF_BAD_CODE))
        LeaveJpeg(info);
}

void CountJpegScans(j_common_ptr info) {
    // Scan 100 still passes, scan 101 ends the decoding. libjpeg has no message for this, so the
    // text is written here.
    if (reinterpret_cast<j_decompress_ptr>(info)->input_scan_number <= MostJpegScans)
        return;
    auto* errors = reinterpret_cast<JpegErrors*>(info->err);
    std::snprintf(errors->Text, sizeof errors->Text, "It has more than %d scans", MostJpegScans);
    std::longjmp(errors->Leave, 1);
}

bool ReadJpegHeader(jpeg_decompress_struct& info, JpegErrors& errors, std::string_view bytes) {
    // setjmp returns 0 at first and 1 after a jump. A jump target is valid only until its function
    // returns, so ReadJpegRows has to set its own.
    if (setjmp(errors.Leave))
        return false;
    jpeg_create_decompress(&info);
    jpeg_mem_src(&info, reinterpret_cast<const unsigned char*>(bytes.data()), static_cast<unsigned long>(bytes.size()));
    jpeg_read_header(&info, TRUE);
    return true;
}

bool ReadJpegRows(jpeg_decompress_struct& info, JpegErrors& errors, Color32* pixels) {
    if (setjmp(errors.Leave))
        return false;
    // Makes libjpeg write 4 bytes a pixel with full opacity, straight into the Color32 values.
    info.out_color_space = JCS_EXT_RGBA;
    jpeg_start_decompress(&info);
    while (info.output_scanline < info.output_height) {
        // libjpeg delivers the top row first, so the rows are filled from the end: with a height
        // of 3, scanline 0 goes to row 2 and scanline 2 to row 0.
        JSAMPROW row = reinterpret_cast<JSAMPROW>(pixels + std::size_t(info.output_height - 1 - info.output_scanline) * info.output_width);
        jpeg_read_scanlines(&info, &row, 1);
    }
    jpeg_finish_decompress(&info);
    return true;
}

struct JpegFile {
    jpeg_decompress_struct Info{};
    JpegErrors Errors{};
    jpeg_progress_mgr Progress{.progress_monitor = CountJpegScans};

    explicit JpegFile(std::string_view bytes) {
        // Info now points into Errors, and later to Progress, so a JpegFile can't be copied. The
        // error handler must be set before any other libjpeg call.
        Info.err = jpeg_std_error(&Errors.Base);
        Errors.Base.error_exit = LeaveJpeg;
        Errors.Base.emit_message = JudgeJpegWarning;
        try {
            if (!ReadJpegHeader(Info, Errors, bytes))
                throw FormatError(std::string("The JPEG picture can't be read: ") + Errors.Text);
            // Not earlier, because jpeg_create_decompress clears this pointer.
            Info.progress = &Progress;
            CheckSize(Info.image_width, Info.image_height);
        } catch (...) {
            // Also works if creation itself failed: Info starts zeroed, and libjpeg skips a memory
            // manager that is null.
            jpeg_destroy_decompress(&Info);
            throw;
        }
    }
    ~JpegFile() { jpeg_destroy_decompress(&Info); }
    JpegFile(const JpegFile&) = delete;
};

Picture DecodeJpeg(std::string_view bytes) {
    JpegFile file(bytes);
    jpeg_decompress_struct& info = file.Info;
    Picture picture{static_cast<int>(info.image_width), static_cast<int>(info.image_height), {}};
    // No scaling is requested, so the output has the size given in the header and ReadJpegRows
    // fills exactly this buffer.
    picture.Pixels.resize(std::size_t(info.image_width) * info.image_height);
    if (!ReadJpegRows(info, file.Errors, picture.Pixels.data()))
        throw FormatError(std::string("The JPEG picture is damaged: ") + file.Errors.Text);
    return picture;
}

}  // namespace

bool Picture::IsPicture(std::string_view bytes) { return bytes.starts_with(PngStart) || bytes.starts_with(JpegStart); }

std::pair<int, int> Picture::SizeOf(std::string_view bytes) {
    if (bytes.starts_with(PngStart)) {
        const PngFile file(bytes);
        return {file.Image.width, file.Image.height};
    }
    if (bytes.starts_with(JpegStart)) {
        const JpegFile file(bytes);
        return {file.Info.image_width, file.Info.image_height};
    }
    throw FormatError("These bytes are neither a PNG nor a JPEG picture.");
}

Picture Picture::Decode(std::string_view bytes) {
    if (bytes.starts_with(PngStart))
        return DecodePng(bytes);
    if (bytes.starts_with(JpegStart))
        return DecodeJpeg(bytes);
    throw FormatError("These bytes are neither a PNG nor a JPEG picture.");
}

std::string Picture::EncodePng(int width, int height, std::span<const Color32> pixels) {
    // The signs are tested first, since a negative side would become a huge number in the cast.
    if (width <= 0 || height <= 0 || pixels.size() != std::size_t(width) * std::size_t(height))
        throw RangeError("The pixels don't fill the picture.");
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(width);
    image.height = static_cast<png_uint_32>(height);
    image.format = PNG_FORMAT_RGBA;
    image.flags = PNG_IMAGE_FLAG_FAST;
    const int rowFromTheBottomUp = -width * 4;

    // An upper limit for the file's size, so that one write is enough. The call replaces size with
    // the bytes used, and the rest is cut off.
    std::string file(PNG_IMAGE_PNG_SIZE_MAX(image), '\0');
    png_alloc_size_t size = file.size();
    if (!png_image_write_to_memory(&image, file.data(), &size, 0, pixels.data(), rowFromTheBottomUp, nullptr))
        throw FormatError(std::string("The picture can't be written: ") + image.message);
    file.resize(size);
    return file;
}
