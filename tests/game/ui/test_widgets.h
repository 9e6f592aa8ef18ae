#pragma once

#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <string>

#include "engine/base/log.h"
#include "engine/base/reset.h"
#include "engine/content/content.h"
#include "engine/objects/scene_object.h"
#include "engine/time/loop.h"
#include "game/audio/playback/audio_controller.h"
#include "game/ui/ui_types.h"

// Makes objects from a few lines of content. A test writes its assets first, then makes one object.
class WidgetsTest : public testing::Test {
protected:
    WidgetsTest() {
        RegisterUITypes();
        m_sink = engine::SetLogSink([this](engine::LogLevel level, std::string_view line) {
            if (level == engine::LogLevel::Error) m_errors.emplace_back(line);
        });
    }
    ~WidgetsTest() override {
        EXPECT_THAT(m_errors, testing::IsEmpty());
        engine::ResetProcess();
        engine::SetLogSink(m_sink);
        std::filesystem::remove_all(m_folder);
    }

    void Write(const std::string& path, std::string_view text) const {
        std::filesystem::create_directories((m_folder / path).parent_path());
        std::ofstream(m_folder / path) << text;
    }

    void WriteTexts(const std::string& entries) const {
        const std::string start = R"(<XmlResourceContainer><TextBlock ResourceName="TextBlock_Main" Type="TextBlock">
                                     <TextList Platform="all">)";
        Write("resources/TextBlock_Main_en_GB.xml", start + entries + "</TextList></TextBlock></XmlResourceContainer>");
    }

    engine::SceneObject& Make(std::string_view json, engine::SceneObject* parent = nullptr) {
        Write("resources/made.json", json);
        engine::Content::Open(m_folder);
        m_made = engine::Instantiate(*engine::Resources::Load<engine::SceneObject>("made"), parent);
        return *m_made;
    }

    // An object with these components, and the first that is a T.
    template <class T>
    T& MakeWith(const std::string& components) {
        return *Make(R"({"components": [)" + components + "]}").template GetComponent<T>();
    }

    // On the object that was made last, or on that child of it.
    template <class T>
    T& The(std::string_view path = {}) const {
        return *(path.empty() ? *m_made : *m_made->FindChild(path)).template GetComponent<T>();
    }

    static void Frames(int count = 1, double seconds = 0.125) {
        for (int i = 0; i < count; ++i) engine::Loop::RunFrame(seconds);
    }

    // No controller defines a sound here, so these are all that were asked for.
    static const auto& SoundsAskedFor() { return AudioController::UndefinedIDs(); }

    engine::Ref<engine::SceneObject> m_made;
    std::vector<std::string> m_errors;  // a test that expects some takes them out

private:
    std::filesystem::path m_folder = std::filesystem::temp_directory_path() / ("widgets_" + std::to_string(getpid()));
    engine::LogSink m_sink;
};
