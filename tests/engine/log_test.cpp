/*
 * Checks what reaches log listeners and the sink, and how the text of a message is changed before
 * it is written. A line logged on another thread reaches the listeners only when the loop runs a
 * frame. Both tests put the former sink back, because their own sinks capture local variables.
 */
#include "engine/base/log_listeners.h"

#include <gmock/gmock.h>

#include <thread>

#include "engine/base/error.h"
#include "engine/base/guard.h"
#include "engine/base/reset.h"
#include "engine/time/loop.h"

namespace {

TEST(LogListeners, HearEachLineOnceAndWhatWasCaughtAsAnException) {
    engine::ResetProcess();
    std::vector<std::string> sunk, heard;
    const engine::LogSink before =
        engine::SetLogSink([&](engine::LogLevel, std::string_view line) { sunk.emplace_back(line); });
    const int number = engine::AddLogListener([&](const engine::LogLine& line) {
        heard.push_back((line.isException ? "!" : "") + line.text);
        // Logging inside a listener reaches the sink but no listener, or this would recurse. Three
        // lines heard plus three of these make the six sunk.
        engine::Log(engine::LogLevel::Error, "the panel is broken, too");
    });

    engine::Log(engine::LogLevel::Info, "a line");
    engine::Guarded(nullptr, "opening", [] { throw engine::Error("no key"); });
    std::thread([] { engine::Log(engine::LogLevel::Warning, "from elsewhere"); }).join();
    EXPECT_THAT(heard, testing::ElementsAre("a line", "!opening: no key"));
    engine::Loop::RunFrame(0.02);
    EXPECT_THAT(heard, testing::ElementsAre("a line", "!opening: no key", "from elsewhere"));
    EXPECT_EQ(sunk.size(), 6u);

    engine::RemoveLogListener(number);
    engine::Log(engine::LogLevel::Info, "unheard");
    EXPECT_EQ(heard.size(), 3u);
    engine::SetLogSink(before);
    engine::ResetProcess();
}

TEST(Log, NoQuotedTextLooksLikeTheNextMessage) {
    std::string sunk;
    const engine::LogSink before = engine::SetLogSink([&](engine::LogLevel, std::string_view text) { sunk = text; });
    engine::Log(engine::LogLevel::Info, "no unit \"\x1b[31mX\r\nerror: anything\u009b\"");
    // Control characters become spaces and a line break is followed by four, so quoted text can't
    // begin a line as a message does.
    EXPECT_EQ(sunk, "no unit \" [31mX \n    error: anything \"");
    engine::SetLogSink(before);
}

}  // namespace
