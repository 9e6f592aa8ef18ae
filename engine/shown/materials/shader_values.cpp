/*
 * Stores shader values in a short list searched by name hash, keeps the values and keywords that
 * apply to all materials, and loads such a list from content. Every setter goes through FindOrAdd,
 * which keeps one entry a name, and an entry can hold a number, a texture and matrices side by
 * side.
 */
#include "engine/shown/materials/shader_values.h"

#include <algorithm>

#include "engine/base/process_state.h"
#include "engine/base/reset.h"
#include "engine/content/loading.h"

namespace engine {

// "#ff8000", or a name of the palette. The path of a texture never begins with a capital.
static bool IsColorText(std::string_view text) {
    // Empty text is no colour either, so Load below takes it for a texture.
    return text.starts_with('#') || (!text.empty() && text.front() >= 'A' && text.front() <= 'Z');
}

namespace {

// ProcessState is asked for by type alone, so this struct keeps the list apart from other lists of
// strings.
struct GlobalKeywords {
    std::vector<std::string> enabled;
};

// Checks everything before it writes, so the value is untouched when this returns false. A shorter
// list leaves the last parts alone: [3, 4] on a new value gives 3, 4, 0, 0.
bool ReadNumbers(const ContentNode& node, Vec4& value) {
    const std::vector<ContentNode>& items = node.Items();
    if (items.size() < 2 || items.size() > 4) return false;
    if (!std::all_of(items.begin(), items.end(), [](const ContentNode& item) { return item.IsNumber(); })) return false;
    float* const parts[] = {&value.x, &value.y, &value.z, &value.w};
    for (std::size_t i = 0; i < items.size(); ++i) *parts[i] = static_cast<float>(items[i].Number());
    return true;
}

}  // namespace

const ShaderValue* ShaderValues::Find(NameHash name) const {
    const auto found =
        std::find_if(m_values.begin(), m_values.end(), [&](const ShaderValue& v) { return v.name == name; });
    return found == m_values.end() ? nullptr : &*found;
}

ShaderValue& ShaderValues::FindOrAdd(NameHash name) {
    // Casting const away is allowed here, since this method isn't const and the entry lies in its
    // own list.
    if (const ShaderValue* const found = Find(name)) return const_cast<ShaderValue&>(*found);
    return m_values.emplace_back(ShaderValue{name, {}, {}});
}

Vec4 ShaderValues::GetVector(NameHash name) const {
    const ShaderValue* const found = Find(name);
    return found ? found->number : Vec4{};
}

Color ShaderValues::GetColor(NameHash name) const {
    const Vec4 value = GetVector(name);
    return {value.x, value.y, value.z, value.w};
}

Texture* ShaderValues::GetTexture(NameHash name) const {
    const ShaderValue* const found = Find(name);
    return found ? found->texture.Get() : nullptr;
}

void ShaderValues::SetTexture(NameHash name, Ref<Texture> texture) {
    ShaderValue& value = FindOrAdd(name);
    value.texture = texture;
    // Set even for an empty Ref, so that the entry still counts as a texture. A number under the
    // same name stays.
    value.isTexture = true;
}

void ShaderValues::Remove(NameHash name) {
    std::erase_if(m_values, [&](const ShaderValue& value) { return value.name == name; });
}

void SetGlobalKeyword(std::string_view keyword, bool enabled) {
    // Without this check, enabling a keyword twice would list it twice.
    if (enabled == IsGlobalKeywordEnabled(keyword)) return;
    std::vector<std::string>& keywords = ProcessState<GlobalKeywords>().enabled;
    if (enabled) {
        keywords.emplace_back(keyword);
    } else {
        std::erase(keywords, keyword);
    }
}

bool IsGlobalKeywordEnabled(std::string_view keyword) {
    const std::vector<std::string>& keywords = ProcessState<GlobalKeywords>().enabled;
    return std::find(keywords.begin(), keywords.end(), keyword) != keywords.end();
}

ShaderValues& GlobalShaderValues() {
    static ShaderValues values;
    // A static initialiser runs once, so the reset is registered only at the first call. It
    // empties the values but keeps the object, so references to it stay good.
    static const bool resets = (OnReset([] { values = {}; }), true);
    (void)resets;
    return values;
}

void FieldKind<std::vector<ShaderValue>>::Load(const ContentNode& node, std::vector<ShaderValue>& values,
                                               Loading& loading) {
    // Checked before the clear, so content of the wrong form leaves the old values in place.
    if (!node.IsObject()) {
        loading.Fault("shader values are an object of names");
        return;
    }
    values.clear();
    values.reserve(node.Members().size());
    for (const auto& [name, member] : node.Members()) {
        const Loading::Place place(loading, name);
        ShaderValue& value = values.emplace_back(ShaderValue{name, {}, {}});
        if (member.IsNumber()) {
            value.number.x = static_cast<float>(member.Number());
        } else if (member.IsText() && !IsColorText(member.Text())) {
            value.isTexture = true;
            // What remains for the last branch is colour text, and whatever is neither a number
            // nor a list of two to four numbers; the loader for colours deals with it.
            FieldKind<Ref<Texture>>::Load(member, value.texture, loading);
        } else if (!member.IsList() || !ReadNumbers(member, value.number)) {
            Color color;
            FieldKind<Color>::Load(member, color, loading);
            value.number = {color.r, color.g, color.b, color.a};
        }
    }
}

}  // namespace engine
