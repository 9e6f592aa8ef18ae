#include "engine/shown/materials/shader_source.h"

#include <algorithm>
#include <cctype>
#include <map>
#include <optional>
#include <sstream>

#include "engine/base/process_state.h"
#include "engine/content/text_asset.h"

namespace engine {
namespace {

// Null also when the asset of that name is not a text.
TextAsset* ShaderFile(std::string_view name) {
    return dynamic_cast<TextAsset*>(Content::Load("shaders/" + std::string(name)));
}

class ShaderReader {
public:
    explicit ShaderReader(ShaderSource& shader) : m_shader(shader) {}

    void Read(std::string_view text, int depth = 0) {
        std::istringstream lines{std::string(text)};
        for (std::string line; std::getline(lines, line);) {
            // The comment is cut off only to find the directive; an ordinary line goes into the
            // section whole.
            std::istringstream words(line.substr(0, line.find("//")));
            const std::string first = NextWord(words);
            if (first == "#include") {
                Include(NextWord(words), depth);
            } else if (first == "#pragma") {
                ReadPragma(words);
            } else {
                *m_section += line + '\n';
            }
        }
    }

    void Finish() {
        // Left empty without vertex lines of its own, even if there is shared text, because empty
        // means that the vertices stay as they are.
        if (!m_vertex.empty()) m_shader.vertexText = m_both + m_vertex;
        m_shader.pixelText = m_both + m_pixel;
        if (m_shader.pixelText.find("Paint(") == std::string::npos) Refuse("it has no \"vec4 Paint()\"");
        // The marks end in the "_" that belongs to the name: " WITH_Saturation" gives
        // "_Saturation", the name under which the value is set.
        m_shader.optionalValues = NamesAfter(" WITH_", m_both + m_vertex + m_pixel);
        m_shader.textures = NamesAfter("sampler2D _", m_both + m_vertex + m_pixel);
        // Each keyword and each optional value takes one bit of a 32-bit number, see AllOn.
        if (m_shader.keywords.size() + m_shader.optionalValues.size() > c_mostSwitches) Refuse("too many keywords");
    }

private:
    static constexpr std::size_t c_mostSwitches = 32;

    static std::string NextWord(std::istream& words) {
        std::string word;
        words >> word;
        return word;
    }

    [[noreturn]] void Refuse(const std::string& what) const {
        throw Error("the shader \"" + m_shader.name + "\": " + what);
    }

    void Include(std::string name, int depth) {
        constexpr int c_deepest = 8;  // deeper only in a circle
        std::erase(name, '"');
        if (depth == c_deepest) Refuse("\"" + name + "\" includes itself");
        const TextAsset* const file = ShaderFile(name);
        if (!file) Refuse("there is no \"shaders/" + name + "\" to include");
        Read(file->text, depth + 1);
    }

    // Needs no return at the end, as Refuse always throws.
    template <class Value>
    Value Choose(const std::string& word, std::initializer_list<std::pair<std::string_view, Value>> choices) const {
        for (const auto& [name, value] : choices) {
            if (name == word) return value;
        }
        Refuse("\"" + word + "\" means nothing in a #pragma");
    }

    void ReadPragma(std::istream& words) {
        using Blend = ShaderSource::Blend;
        using Lighting = ShaderSource::Lighting;
        const std::string word = NextWord(words);
        if (word == "vertex" || word == "pixel") {
            m_section = word == "vertex" ? &m_vertex : &m_pixel;
        } else if (word == "keywords" || word == "cuts" || word == "together") {
            for (std::string keyword; words >> keyword;) {
                // Comes before the push_back, while the size is still the index of the new
                // keyword. After two other keywords, "together A B" sets bits 2 and 3, so the mask
                // is 12, and AllOn(4) gives 12. The remainder keeps the shift below 32 until
                // Finish refuses too many keywords.
                if (word == "together") m_shader.together |= 1u << m_shader.keywords.size() % c_mostSwitches;
                m_shader.keywords.push_back(keyword);
                if (word == "cuts") m_shader.cuttingKeywords.push_back(keyword);
            }
        } else if (word == "blend") {
            m_shader.blend = Choose<Blend>(
                NextWord(words), {{"alpha", Blend::Alpha}, {"add", Blend::Add}, {"multiply", Blend::Multiply}});
        } else if (word == "light") {
            m_shader.lighting =
                Choose<Lighting>(NextWord(words), {{"sun", Lighting::Sun}, {"character", Lighting::Character}});
        } else if (word == "passes") {
            if (!(words >> m_shader.passes) || m_shader.passes < 1) Refuse("how many passes?");
        } else {
            *Choose<bool*>(word, {{"fog", &m_shader.fog},
                                  {"twoSided", &m_shader.twoSided},
                                  {"onGround", &m_shader.onGround},
                                  {"overAll", &m_shader.overAll}}) = true;
        }
    }

    // Lists each name once, in the order of first appearance. For the optional values that order
    // also decides their bits.
    static std::vector<std::string> NamesAfter(std::string_view mark, const std::string& text) {
        std::vector<std::string> names;
        for (std::size_t at = text.find(mark); at != std::string::npos; at = text.find(mark, at + 1)) {
            const auto first = text.begin() + static_cast<std::ptrdiff_t>(at + mark.size() - 1);  // with its "_"
            const auto isInName = [](unsigned char c) { return std::isalnum(c) || c == '_'; };
            std::string name(first, std::find_if_not(first, text.end(), isInName));
            if (std::ranges::count(names, name) == 0) names.push_back(name);
        }
        return names;
    }

    ShaderSource& m_shader;
    std::string m_both, m_vertex, m_pixel;
    std::string* m_section = &m_both;
};

// A shader without a file is one of the engine's own and is kept for good. That differs from a
// file whose Ref has become empty, which makes Find read the shader again.
struct KnownShader {
    ShaderSource source;
    std::optional<Ref<TextAsset>> file;  // gone when other content is opened
};

}  // namespace

ShaderSource ShaderSource::Parse(std::string name, std::string_view text) {
    static std::uint64_t lastId = 0;
    ShaderSource shader;
    shader.name = std::move(name);
    shader.id = ++lastId;
    ShaderReader reader(shader);
    reader.Read(text);
    reader.Finish();
    return shader;
}

// The engine's own shaders come first, so a content file of the same name is not reached. A
// missing shader is not remembered and is looked for again at the next call; one that fails to
// parse isn't stored either. Adding other names leaves the returned pointer valid, as a map
// doesn't move its entries, but reading the same name again overwrites the shader that it points
// to.
const ShaderSource* ShaderSource::Find(std::string_view name) {
    auto& known = ProcessState<std::map<std::string, KnownShader, std::less<>>>();
    const auto found = known.find(name);
    if (found != known.end() && (!found->second.file || *found->second.file)) return &found->second.source;

    KnownShader shader;
    std::string_view text = StandardShaderText(name);
    if (text.empty()) {
        TextAsset* const file = ShaderFile(name);
        if (!file) return nullptr;
        shader.file = Ref<TextAsset>(file);
        text = file->text;
    }
    shader.source = Parse(std::string(name), text);
    return &known.insert_or_assign(std::string(name), std::move(shader)).first->second.source;
}

}  // namespace engine
