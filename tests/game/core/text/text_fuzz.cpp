// text_fuzz [seconds] [seed]: feeds the JSON reader, the data object getters, the text formats and the reader of text
// blocks with broken text until the time is over. Stops at the first fault, with the text that caused it in
// text_fuzz_fault.txt.

#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <random>

#include "engine/base/error.h"
#include "game/core/data/data_object.h"
#include "game/core/data/json.h"
#include "game/core/text/date_time_helper.h"
#include "game/core/text/string_extension_methods.h"
#include "game/core/text/text_block.h"
#include "game/core/text/text_format.h"

namespace {

using QM::DataValue;
using QM::QMDataObject;

// Well-formed texts to start from, so that a few changes still get deep into the readers. One
// holds the largest 64-bit integer next to a number beyond it. The last two literals have no comma
// between them and form a single seed.
constexpr std::string_view kSeeds[] = {
    R"({"unitId":"footman","tier":3,"speed":1.25,"tags":["a","b"],"data":{"n":null,"t":true,"f":false}})",
    R"([{"a":1},{"a":-2.5e-7},{"a":"\u00e9\ud83d\ude00\n"},[[[]]],9223372036854775807,99999999999999999999])",
    R"({"date":"2020-09-13T12:26:40.5+02:00","id":"5E0BE1000000000000000000","count":"1,234.5","f":"{0:N0} {0:X2}"})",
    R"(<XmlResourceContainer><TextBlock ResourceName="B" Type="TextBlock"><TextList Platform="all"><Str ID="a" Loc="&lt;b"/>)"
    R"(<Str ID="c" Loc=""/></TextList><TextList Platform="Android"><Str ID="a"/></TextList></TextBlock></XmlResourceContainer>)",
};
// Fragments that mean something to one of the readers or lie at a limit: halves of a surrogate
// pair, a byte that UTF-8 doesn't allow, and 2147483648, one more than a 32-bit integer holds.
constexpr std::string_view kPieces[] = {
    "{",    "}",           "[",   "]",   ":",       ",",      "\"",           "\\",         "\\u", "\\ud83d", "null",
    "true", "1e999",       "-",   "0.",  "5-",      "\xff",   "\xe2\x80\x83", "<",          "/>",  "&#x",     "=",
    "Str",  "</TextList>", "1.5", "{0:", "\\ude00", "1e-300", "-0.0",         "2147483648", " ",   "(",       "\u00A4"};

// Makes broken texts out of the seeds. Its only state is the random engine, so the same seed gives
// the same series of texts with the same standard library.
class Mutator {
public:
    explicit Mutator(unsigned seed) : m_random(seed) {}

    std::string Next() {
        std::string text(kSeeds[Below(std::size(kSeeds))]);
        // Zero to seven changes, so about one text in eight is an untouched seed and takes the
        // path without errors.
        for (std::size_t changes = Below(8); changes > 0; --changes) {
            // May equal the size, which means the very end. insert, erase and substr all accept
            // that position without throwing.
            const std::size_t at = Below(text.size() + 1);
            switch (Below(5)) {
                case 0:
                    text.insert(at, kPieces[Below(std::size(kPieces))]);
                    break;
                case 1:
                    text.erase(at, Below(6));
                    break;
                case 2:
                    text.insert(at, 1, static_cast<char>(Below(256)));
                    break;
                case 3:
                    text.insert(at, text.substr(Below(text.size() + 1), Below(40)));
                    break;
                default:
                    // Cuts the text off in one of ten cases and otherwise leaves it alone, since a
                    // cut throws away much of what the other changes made. The position is never
                    // beyond the size, so this can't lengthen the text.
                    text.resize(Below(10) == 0 ? at : text.size());
                    break;
            }
        }
        return text;
    }

private:
    // Gives a number from 0 to end - 1. The end must be at least 1, as 0 would wrap around to the
    // largest size; callers with a text length therefore add 1.
    std::size_t Below(std::size_t end) { return std::uniform_int_distribution<std::size_t>(0, end - 1)(m_random); }
    std::mt19937 m_random;
};

// Errors that a caller is told of are fine; anything else ends the program.
template <class Operation>
void Try(Operation operation) {
    try {
        operation();
    } catch (const engine::Error&) {
    }
}

void ReadEveryWay(QMDataObject& data) {
    // The keys are copied first, so no iterator into the object is held while the getters work on
    // it.
    std::vector<std::string> keys;
    for (const auto& [key, value] : data) keys.push_back(key);
    for (const std::string& key : keys) {
        // Each getter has a Try of its own, so that an error in one doesn't keep the others from
        // running.
        Try([&] { data.GetInt(key); });
        Try([&] { data.GetLong(key); });
        Try([&] { data.GetFloat(key); });
        Try([&] { data.GetFixed(key); });
        Try([&] { data.GetBool(key); });
        Try([&] { data.GetList<std::int32_t>(key); });
        Try([&] { data.GetList<std::string>(key); });
        Try([&] { QM::CreateFromObject(*data.Find(key), false); });
        Try([&] {
            // The stored text serves as the format itself, with three values to refer to, and then
            // as a time.
            const std::string text = data.GetString(key);
            std::string shown;
            QM::StringExtensionMethods::TryFormat(text, shown, *data.Find(key), 1.5, 7);
            QM::DateTime time;
            QM::DateTimeHelper::TryParseTime(text, time);
        });
        // Goes down as far as the text is nested. An error from this call is not caught here but
        // in Feed, and ends the reading of that object.
        if (const auto nested = data.GetQMDataObject(key)) ReadEveryWay(*nested);
    }
}

void ReadTextBlocks(const std::string& text) {
    // The resources are shared and would still hold the blocks of the text before. Without this a
    // fault could depend on more than the one text kept on disk.
    QM::XmlResources::Instance().Clear();
    Try([&] { QM::XmlResourceContainer::LoadFromText(text); });
    // Runs after a failed load as well, and so covers what was taken in before the error.
    QM::XmlResources::Instance().IterateOver([](const std::string&, QM::XmlResource& resource) {
        auto& block = static_cast<QM::TextBlock&>(resource);
        Try([&] { block.TransferToDictionary("Android"); });
        block.Search("A", 3);
    });
}

void Feed(const std::string& text) {
    ReadTextBlocks(text);
    // Stands outside Try on purpose: formatting has to cope with any text, and even an
    // engine::Error from here ends the program.
    QM::JsonHelper::FormatJson(text);
    Try([&] { QM::Json::Serialize(QM::Json::Deserialize(text, true), true); });
    Try([&] {
        QMDataObject data(text);
        ReadEveryWay(data);
    });
    std::string written;
    Try([&] { written = QM::Json::Serialize(QM::Json::Deserialize(text, false)); });
    // Still empty if the text was refused, and then there is nothing to read back.
    if (written.empty()) return;
    // Compares the second writing with the first and not with the source, whose spaces and number
    // forms may rightly differ. This too is outside Try, because our own output must be readable.
    if (QM::Json::Serialize(QM::Json::Deserialize(written, false)) != written) {
        throw std::logic_error("what was written reads back differently: " + written);
    }
}

// The text being read, on disk before it is read: a fault leaves no time for it.
class LastText {
public:
    // Reached when the time is over without a fault, and then the file has nothing left to tell.
    ~LastText() {
        std::fclose(m_file);
        std::remove(kName);
    }
    void Keep(const std::string& text) {
        std::rewind(m_file);
        std::fwrite(text.data(), 1, text.size(), m_file);
        // Hands the bytes to the system, so they survive when the process dies in the next step.
        std::fflush(m_file);
        // Cuts off the rest of a longer text from before: after 300 bytes, a text of 200 would
        // otherwise end in 100 old ones. It has to come after the flush, which writes the new
        // bytes.
        if (ftruncate(fileno(m_file), static_cast<off_t>(text.size())) != 0) std::perror(kName);
    }

private:
    static constexpr const char* kName = "text_fuzz_fault.txt";
    // Opening for writing empties the file, so a fault found by an earlier run has to be copied
    // away before the next start.
    std::FILE* m_file = std::fopen(kName, "wb");
};

}  // namespace

int main(int count, char** arguments) {
    // Without arguments it runs for 60 seconds. An argument that isn't a number counts as 0, and
    // the loop ends before its first text.
    const std::chrono::seconds time(count > 1 ? std::atoi(arguments[1]) : 60);
    const unsigned seed = count > 2 ? static_cast<unsigned>(std::atoi(arguments[2])) : std::random_device()();
    // Given as the second argument, this number repeats the series of texts.
    std::printf("seed %u\n", seed);
    Mutator mutator(seed);
    LastText last;
    long texts = 0;
    // The clock is read only between two texts. One that never finishes is not broken off, but it
    // can be found in the file.
    for (const auto end = std::chrono::steady_clock::now() + time; std::chrono::steady_clock::now() < end; ++texts) {
        const std::string text = mutator.Next();
        last.Keep(text);
        Feed(text);
    }
    std::printf("%ld texts without a fault\n", texts);
}
