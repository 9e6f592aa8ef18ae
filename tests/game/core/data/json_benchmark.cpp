/*
 * Times the JSON reader against the engine's content parser on one large generated text, and
 * reports an error when it takes more than twice as long. Both read the text in every pass of the
 * loop, so the ratio compares work done under like conditions, while only the JSON reader's
 * seconds count as the benchmark's time. A second benchmark times writing the same data.
 */
#include <benchmark/benchmark.h>

#include <chrono>
#include <functional>

#include "engine/content/content_node.h"
#include "game/core/data/json.h"

// Reading 10 MB of JSON, beside the engine's content parser with its result copied into the same data values.

namespace {

using engine::ContentNode;
using QM::DataValue;

// Unit definitions as the backend lists them.
const std::string& Text() {
    // Made at the first call and kept, so both parsers and the writer work on the same text.
    static const std::string text = [] {
        std::string made = "[";
        // Ends with the first unit that takes the text past ten million characters.
        for (int i = 0; made.size() < 10'000'000; ++i) {
            if (i > 0) made += ',';
            const std::string n = std::to_string(i);
            // The running number also forms the decimals of the range, so unit 25 has 0.25 and the
            // numbers vary in length.
            made += R"({"unitId":"unit_)" + n + R"(","tier":)" + std::to_string(i % 12) +
                    R"(,"description":"Marches to the nearest objective and holds it","isCollectable":true,"unitData":)"
                    R"({"attackSpeed":1.25,"damage":[10,12,15,19,24,)" +
                    n + R"(],"range":0.)" + n + R"(,"target":null},"tags":["ground","melee"]})";
        }
        return made + "]";
    }();
    return text;
}

// Rebuilds the parsed tree as data values, calling itself for each item and member. Without this
// the content parser would be spared work that the JSON reader has to do.
DataValue Copied(const ContentNode& node) {
    switch (node.GetKind()) {
        case ContentNode::Kind::Bool:
            return node.Bool();
        case ContentNode::Kind::Integer:
            return node.Integer();
        case ContentNode::Kind::Decimal:
            return node.Number();
        case ContentNode::Kind::Text:
            return node.Text();
        case ContentNode::Kind::List: {
            auto list = std::make_shared<QM::DataList>();
            list->reserve(node.Items().size());
            for (const ContentNode& item : node.Items()) list->push_back(Copied(item));
            return list;
        }
        case ContentNode::Kind::Object: {
            auto map = std::make_shared<QM::DataMap>();
            // Assigning by name lets the last of several equal names win.
            for (const auto& [name, member] : node.Members()) (*map)[name] = Copied(member);
            return map;
        }
        default:
            return nullptr;
    }
}

// The steady clock never jumps back. The result is passed to DoNotOptimize so that the reading
// cannot be dropped as unused, and it is freed before the clock is read again, so the freeing is
// timed as well.
double SecondsOf(const std::function<DataValue()>& read) {
    const auto start = std::chrono::steady_clock::now();
    benchmark::DoNotOptimize(read());
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

void JsonDeserialize(benchmark::State& state) {
    double contentSeconds = 0, jsonSeconds = 0;
    for (auto _ : state) {
        contentSeconds += SecondsOf([] { return Copied(ContentNode::Parse(Text())); });
        const double seconds = SecondsOf([] { return QM::Json::Deserialize(Text(), false); });
        state.SetIterationTime(seconds);
        jsonSeconds += seconds;
    }
    const double ratio = jsonSeconds / contentSeconds;
    state.counters["of_content_parser"] = ratio;
    // The limit applies to the sums over all passes: 0.9 seconds against 0.4 make 2.25 and fail.
    if (ratio > 2) state.SkipWithError("takes more than twice as long as the content parser");
}

void JsonSerialize(benchmark::State& state) {
    // Read before the loop, so that only the writing is timed.
    const DataValue value = QM::Json::Deserialize(Text(), false);
    for (auto _ : state) benchmark::DoNotOptimize(QM::Json::Serialize(value));
}

// Manual time is needed because each pass also runs the content parser, which must not count.
BENCHMARK(JsonDeserialize)->Unit(benchmark::kMillisecond)->UseManualTime()->MinTime(1);
BENCHMARK(JsonSerialize)->Unit(benchmark::kMillisecond);

}  // namespace
