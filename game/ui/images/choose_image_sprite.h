#pragma once

#include <string>
#include <vector>

#include "engine/canvas/image.h"

// Gives the image beside it the sprite that belongs to a name.
class ChooseImageSprite : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ChooseImageSprite>& type);

    struct Entry {
        static void Describe(engine::TypeBuilder<Entry>& type);

        std::string Name;
        engine::Ref<engine::Sprite> Sprite;
        bool AllowSubstringMatch = false;  // also for names that contain this one
    };

    // "Name" to bindings; in code that is the object's.
    const std::string& ChosenName() const { return m_name; }
    void Choose(const std::string& name);
    engine::Sprite* GetSprite() const;  // of the first entry that matches, else the fallback

private:
    std::vector<Entry> m_entries;
    engine::Ref<engine::Sprite> m_fallback;
    std::string m_name;
};
