#pragma once

#include <string>
#include <vector>

#include "engine/content/content.h"
#include "engine/objects/component.h"
#include "game/core/text/languages.h"

// Brings up the application when a scene is started without it; afterwards it removes its object.
class SceneHelper : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<SceneHelper>& type);

    void OnCreated() override;
};

namespace QM {

// The very first scene: it has a frame, and then gives way to "Core".
class Preloader : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<Preloader>& type);

    static constexpr const char* c_sceneName = "Preloader";

    void OnStarted() override;
};

class PreloaderLanguage {
public:
    static void Describe(engine::TypeBuilder<PreloaderLanguage>& type);

    PreloaderLanguage() = default;
    PreloaderLanguage(Language language, std::vector<std::string> strings)
        : m_lang(language), m_strings(std::move(strings)) {}

    Language GetLanguage() const { return m_lang; }
    const std::vector<std::string>& GetStrings() const { return m_strings; }  // in the order of the table's ids

private:
    Language m_lang = Language::None;
    std::vector<std::string> m_strings;
};

// The few texts that are read before the game's own are loaded.
class PreloaderLocs : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<PreloaderLocs>& type);

    static PreloaderLocs* GetInstance();  // the resource "PreloaderLocs", or none

    std::string GetString(const std::string& stringId);  // in the device's language

    std::vector<std::string> m_stringIds;
    std::vector<PreloaderLanguage> m_languages;

private:
    Language m_currentLanguage = Language::None;  // until first needed
};

// Writes a row of that table on the label beside it.
class PreloaderLocsTextID : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<PreloaderLocsTextID>& type);

    void OnStarted() override;

private:
    std::string m_TextID;
};

}  // namespace QM
