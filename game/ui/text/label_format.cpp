/*
 * Fills a label's placeholders for the current culture and falls back to the unfilled text when
 * that throws an engine::Error.
 */
#include "game/ui/text/label_format.h"

#include <set>

#include "engine/base/error.h"
#include "engine/base/log.h"
#include "engine/base/process_state.h"
#include "game/core/text/text_format.h"

namespace {

struct BrokenFormats {
    std::set<std::string> logged;
};

}  // namespace

std::string FormatLabelWith(std::string_view format, std::span<const QM::DataValue> arguments) {
    try {
        return QM::FormatText(QM::Culture::Current(), format, arguments);
    } catch (const engine::Error& error) {
        const std::string text(format);
        // insert reports true only for a text that isn't in the set yet, so the same broken text
        // stays quiet when it comes with other arguments.
        if (engine::ProcessState<BrokenFormats>().logged.insert(text).second) {
            engine::Log(engine::LogLevel::Error, "the text \"" + text + "\" can't be filled in: " + error.what());
        }
        return text;
    }
}
