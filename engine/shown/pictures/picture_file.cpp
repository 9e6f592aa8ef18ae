/*
 * Opens a PNG or SVG and tells its size at once, while the pixels are left to the draw function of
 * the source, to be made later and as often as asked. Of a PNG only the header is needed for that.
 * An SVG is parsed, its colours are rewritten in the tree, and the draw function keeps the text
 * saved from that tree. Faults in a drawing are reported and opening goes on; an error is raised
 * when parsing fails or no allowed size is found.
 */
#include "engine/shown/pictures/picture_file.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <cstdio>
#include <pugixml.hpp>
#include <sstream>

#include "engine/base/error.h"
#include "engine/base/log.h"
#include "engine/content/palette.h"

namespace engine {
namespace {

bool IsOneOf(std::string_view name, std::initializer_list<std::string_view> names) {
    return std::ranges::find(names, name) != names.end();
}

// Commas count as blanks, so "0,0 64 32" and "0 0 64 32" give the same four numbers. Reading ends
// at the first word that is no number: "10 auto 30" gives 10 alone. A missing attribute has an
// empty value and gives an empty list.
std::vector<float> NumbersOf(pugi::xml_attribute attribute) {
    std::string text = attribute.value();
    std::ranges::replace(text, ',', ' ');
    std::istringstream stream(text);
    std::vector<float> numbers;
    for (float number = 0; stream >> number;) numbers.push_back(number);
    return numbers;
}

// A picture that can't be had any more is an empty one: whoever draws it has counted on its size.
Picture FinishedPicture(std::optional<Picture> picture, Picture::Size size, const std::filesystem::path& file) {
    // The size is compared too, since the source has already told it and the file may have changed
    // between opening and drawing.
    if (!picture || picture->width != size.width || picture->height != size.height) {
        Log(LogLevel::Error, file.string() + ": the picture is damaged");
        // Widened before the product, which could be too large for an int.
        const auto count = static_cast<std::size_t>(size.width) * static_cast<std::size_t>(size.height);
        return {size.width, size.height, std::vector<Color32>(count, {255, 255, 255, 0})};
    }
    picture->SpreadColors();
    // What the optional holds is not moved by a plain return, so without the move all pixels would
    // be copied.
    return std::move(*picture);
}

// The 24 bytes are the start of every PNG: 8 of signature, 8 for the length and name of the first
// chunk, then 4 each for width and height.
PictureSource OpenPng(const PictureFile& file, Loading& loading) {
    std::string header(24, '\0');
    file.source.Open()->read(header.data(), std::ssize(header));
    const std::optional<Picture::Size> size = Picture::SizeOf(header);
    if (!size) throw Error("is no PNG of at most " + std::to_string(Picture::LargestSide) + " pixels a side");
    // Decoding here is only a test, and its result is thrown away. Files that aren't checked show
    // their damage when they are drawn.
    if (file.checked && !Picture::Decode(file.source.Read())) loading.Fault("the picture is damaged");
    PictureSource source;
    source.width = size->width;
    source.height = size->height;
    // The function outlives this call, so it holds its own copies of the source and size. It
    // ignores the scale: drawnScale stays 1 for a PNG.
    source.draw = [from = file.source, size](int) {
        return FinishedPicture(Picture::Decode(from.Read()), *size, from.path);
    };
    return source;
}

// --- Drawings

// "Gold" becomes "#ffc23d". The colour names of SVG itself begin with a small letter.
void PrepareSvgColor(pugi::xml_attribute attribute, Loading& loading) {
    const std::string value = attribute.value();
    // "none", "#ffc23d" and "url(#a)" are left as they are. The cast is needed because isupper is
    // undefined for a negative char.
    if (value.empty() || !std::isupper(static_cast<unsigned char>(value[0]))) return;
    const std::optional<Color32> color = Palette::Find(value);
    if (!color) return loading.Fault("the palette has no \"" + value + "\"");
    if (color->a != 255) loading.Fault("the alpha of \"" + value + "\" is not drawn: write an opacity");
    // Room for the #, six digits and the closing zero.
    char digits[8];
    std::snprintf(digits, sizeof digits, "#%02x%02x%02x", color->r, color->g, color->b);
    attribute.set_value(digits);
}

// Finds a # with eight or four hex digits after it. With the # itself that makes 9 or 5
// characters: "#ffc23d80" and "#fc38" are found, "#ffc23d" with its 7 is not.
bool HasColorWithAlpha(std::string_view value) {
    for (std::size_t at = value.find('#'); at != value.npos; at = value.find('#', at + 1)) {
        // When the digits reach the end of the text the search gives npos, which min turns into
        // the size.
        const std::size_t end = std::min(value.find_first_not_of("0123456789abcdefABCDEF", at + 1), value.size());
        // In "url(#face)" the name of the link looks like four hex digits, but the bracket before
        // it tells them apart.
        const bool isLink = at > 0 && value[at - 1] == '(';
        if (!isLink && (end - at == 9 || end - at == 5)) return true;
    }
    return false;
}

// Unless the gradient is in userSpaceOnUse, "0.5" is reported while "50%" passes. A missing
// coordinate reads as 0 and passes as well.
void RefuseGradientFractions(pugi::xml_node gradient, Loading& loading) {
    if (std::string_view(gradient.attribute("gradientUnits").value()) == "userSpaceOnUse") return;
    for (const char* name : {"x1", "y1", "x2", "y2", "cx", "cy", "r"}) {
        const pugi::xml_attribute coordinate = gradient.attribute(name);
        if (coordinate.as_float() == 0 || std::string_view(coordinate.value()).ends_with('%')) continue;
        loading.Fault(std::string(name) + "=\"" + coordinate.value() + "\" is misread: write per cent");
    }
}

void PrepareSvgElement(pugi::xml_node element, Loading& loading) {
    const std::string_view name = element.name();
    const Loading::Place place(loading, name);
    if (IsOneOf(name, {"text", "use", "clipPath", "mask", "filter", "pattern", "image"})) {
        // The children of such an element are not looked at any more, so it gives one fault and
        // not one for each part of it.
        return loading.Fault("is not drawn");
    }
    if (name.ends_with("Gradient")) RefuseGradientFractions(element, loading);
    // An attribute is a handle into the document, so a change made through this copy is in the
    // text that OpenSvg saves.
    for (const pugi::xml_attribute attribute : element.attributes()) {
        const bool isColor = IsOneOf(attribute.name(), {"fill", "stroke", "stop-color"});
        // Comes before the search for alpha: a palette name is then already six digits, and its
        // alpha is reported by PrepareSvgColor alone.
        if (isColor) PrepareSvgColor(attribute, loading);
        if ((isColor || attribute.name() == std::string_view("style")) && HasColorWithAlpha(attribute.value())) {
            loading.Fault("the alpha of \"" + std::string(attribute.value()) + "\" is not drawn: write an opacity");
        }
    }
    for (const pugi::xml_node child : element.children()) {
        if (child.type() == pugi::node_element) PrepareSvgElement(child, loading);
    }
}

// Width and height win over the viewBox, each on its own: viewBox "0 0 64 32" with width="100"
// gives 100 by 32. Without a viewBox the padding supplies zeros, which are refused. A document
// without an svg root ends here in the same way.
Picture::Size SizeOfSvg(pugi::xml_node root) {
    std::vector<float> box = NumbersOf(root.attribute("viewBox"));
    box.resize(4);
    const float width = root.attribute("width").as_float(box[2]), height = root.attribute("height").as_float(box[3]);
    const auto isAllowed = [](float side) {
        return side >= 1 && side <= Picture::LargestSide && side == std::floor(side);
    };
    if (!isAllowed(width) || !isAllowed(height)) {
        throw Error("needs a width and height in whole units, " + std::to_string(Picture::LargestSide) + " at most");
    }
    return {static_cast<int>(width), static_cast<int>(height)};
}

// data-border="all", "sides ends" or "left top right bottom"
Vec4 BorderOfSvg(pugi::xml_node root, Loading& loading) {
    if (!root.attribute("data-border")) return {};
    const std::vector<float> sides = NumbersOf(root.attribute("data-border"));
    const std::size_t count = sides.size();
    // The remainders repeat a short list and turn the order into left, bottom, right, top. "8 4"
    // gives 8, 4, 8, 4, and "1 2 3 4" gives 1, 4, 3, 2.
    if (count == 1 || count == 2 || count == 4) return {sides[0], sides[3 % count], sides[2 % count], sides[1 % count]};
    loading.Fault("data-border has one, two or four numbers");
    return {};
}

// The canvas has two pixels a unit on the largest screens; icons are also shown at twice their size.
int DrawnScaleOf(Picture::Size size) {
    // The longer side decides: 128 units are drawn 512 pixels long, 2048 units 4096, and anything
    // longer pixel for unit.
    const int side = std::max(size.width, size.height);
    return side <= 128 ? 4 : side <= 2048 ? 2 : 1;
}

PictureSource OpenSvg(const PictureFile& file, Loading& loading) {
    pugi::xml_document document;
    const std::string written = file.source.Read();
    const pugi::xml_parse_result result = document.load_buffer(written.data(), written.size());
    if (!result) throw Error("character " + std::to_string(result.offset) + ": " + result.description());
    const pugi::xml_node root = document.child("svg");
    const Picture::Size size = SizeOfSvg(root);
    PrepareSvgElement(root, loading);
    // Saved only after PrepareSvgElement, as the draw function sees nothing but this text. The
    // document itself is gone when this function returns.
    std::ostringstream prepared;
    document.save(prepared, "", pugi::format_raw | pugi::format_no_declaration);

    PictureSource source;
    source.width = size.width;
    source.height = size.height;
    source.drawnScale = DrawnScaleOf(size);
    source.border = BorderOfSvg(root, loading);
    source.repeats = root.attribute("data-repeats").as_bool();
    source.readable = root.attribute("data-readable").as_bool();
    source.draw = [text = prepared.str(), size, path = file.source.path](int scale) {
        const Picture::Size drawn{size.width * scale, size.height * scale};
        return FinishedPicture(Picture::DrawSvg(text, drawn), drawn, path);
    };
    if (file.checked) {
        // A trial at one pixel a unit. A drawing whose pixels all have alpha 0 counts as empty,
        // just like one that can't be drawn.
        const std::optional<Picture> picture = Picture::DrawSvg(prepared.str(), size);
        const auto isSeen = [](Color32 pixel) { return pixel.a > 0; };
        if (!picture || std::ranges::none_of(picture->pixels, isSeen)) loading.Fault("the picture is empty");
    }
    return source;
}

}  // namespace

PictureSource OpenPictureFile(const PictureFile& file, Loading& loading) {
    // Compared letter by letter: whatever doesn't end in exactly ".svg" is read as a PNG.
    return file.source.path.extension() == ".svg" ? OpenSvg(file, loading) : OpenPng(file, loading);
}

}  // namespace engine
