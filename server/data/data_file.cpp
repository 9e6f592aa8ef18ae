/*
 * Reads a content file, takes its "data" member and rebuilds that as Json, node by node. Decimals
 * take a detour through text, so that they remain decimals with the digits as written. Whatever
 * goes wrong on the way leaves as one exception that names the file.
 */
#include <charconv>
#include <fstream>
#include <sstream>
#include <stdexcept>

#include "engine/content/content_node.h"
#include "server/data/game_data.h"

namespace server {
namespace {

// The shortest digits that give this number are those that the designer wrote. It stays a decimal, and gets no
// exponent: clients read it into a fixed-point number.
Json DecimalAsWritten(double number) {
    // Without an exponent, the smallest doubles need well over 300 characters, so the buffer must
    // stay this large.
    char digits[400];
    std::string text(digits, std::to_chars(std::begin(digits), std::end(digits), number, std::chars_format::fixed).ptr);
    // A whole number comes out without a point: 2.0 gives "2", and becomes "2.0" here, so that it
    // isn't read back as an integer.
    if (text.find('.') == std::string::npos) text += ".0";
    return Json::Parse(text).value_or(Json());
}

Json NodeAsJson(const engine::ContentNode& node) {
    using Kind = engine::ContentNode::Kind;
    switch (node.GetKind()) {
        case Kind::Null:
            break;
        case Kind::Bool:
            return node.Bool();
        case Kind::Integer:
            return node.Integer();
        case Kind::Decimal:
            return DecimalAsWritten(node.Number());
        case Kind::Text:
            return node.Text();
        case Kind::List: {
            Json list = Json::Array();
            for (const engine::ContentNode& item : node.Items()) list.Add(NodeAsJson(item));
            return list;
        }
        case Kind::Object: {
            Json record = Json::Object();
            for (const auto& [name, value] : node.Members()) record[name] = NodeAsJson(value);
            return record;
        }
    }
    // A null node ends here, as an empty Json.
    return {};
}

}  // namespace

std::string DataFilePath(std::string_view name) {
    // "definitions" has a folder of its own; a name such as "shop" gives "server/shop.json".
    return name == "definitions" ? "resources/units/definitions.json" : "server/" + std::string(name) + ".json";
}

Json ReadDataFile(const std::filesystem::path& contentFolder, std::string_view name) {
    try {
        const std::ifstream file(contentFolder / DataFilePath(name), std::ios::binary);
        // Thrown inside the try block on purpose: the handler below puts the path in front, as it
        // does for errors of the parser.
        if (!file) throw std::runtime_error("can't be read");
        std::ostringstream text;
        text << file.rdbuf();
        const engine::ContentNode root = engine::ContentNode::Parse(text.str());
        const engine::ContentNode* data = root.Find("data");
        if (!data) throw std::runtime_error("has no \"data\"");
        return NodeAsJson(*data);
    } catch (const std::exception& error) {
        throw std::runtime_error("content/" + DataFilePath(name) + ": " + error.what());
    }
}

}  // namespace server
