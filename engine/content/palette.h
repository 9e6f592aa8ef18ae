#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "engine/content/content.h"

namespace engine {

// The colours that content, drawings and texts call by name: the asset "ui/palette".
class Palette : public Asset {
public:
    static void Describe(TypeBuilder<Palette>& type);

    // "Gold"; "Gold+20" and "Gold-20", that many per cent of the way to white and to black; "Night/60", that opaque.
    static std::optional<Color32> Find(std::string_view text);
    static Color Get(std::string_view text) { return ToColor(Find(text).value_or(Color32())); }

private:
    std::map<std::string, Color32> m_colors;
};

}  // namespace engine
