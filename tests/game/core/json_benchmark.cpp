/*
 * Times three operations on one generated text: parsing it into content nodes and copying these
 * into data values, parsing it straight into data values, and writing the values out again. The
 * text is built on the first call and shared by the benchmarks, so they work on the same input.
 * The copy step makes the two ways of reading comparable, since both end in the same kind of
 * value.
 */
#include <benchmark/benchmark.h>

#include "engine/content/content_node.h"
#include "game/core/json.h"

// Reading 10 MB of JSON, beside the engine's content parser with its result copied into the same data values.

namespace {

using engine::ContentNode;
using QM::DataValue;

// Unit definitions as the backend lists them.
const std::string& Text() {
    static const std::string text = [] {
        std::string made = "[";
        // The size is checked before a unit is added, so the last unit carries the text slightly
        // past 10,000,000 bytes.
        for (int i = 0; made.size() < 10'000'000; ++i) {
            if (i > 0) made += ',';
            const std::string n = std::to_string(i);
            // The index varies the values: for i = 25 the id is unit_25, the tier 25 % 12 = 1, the
            // last damage 25 and the range 0.25.
            made += R"({"unitId":"unit_)" + n + R"(","tier":)" + std::to_string(i % 12) +
                    R"(,"description":"Marches to the nearest objective and holds it","isCollectable":true,"unitData":)"
                    R"({"attackSpeed":1.25,"damage":[10,12,15,19,24,)" +
                    n + R"(],"range":0.)" + n + R"(,"target":null},"tags":["ground","melee"]})";
        }
        return made + "]";
    }();
    return text;
}

// Copies depth first: the children of a list or an object are finished before the container is
// returned. Containers are held by shared pointers, and a kind without a case of its own becomes
// null.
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
            for (const auto& [name, member] : node.Members()) (*map)[name] = Copied(member);
            return map;
        }
        default:
            return nullptr;
    }
}

void ContentParserAndCopy(benchmark::State& state) {
    // Handing the result to DoNotOptimize keeps the compiler from dropping the work as unused.
    for (auto _ : state) benchmark::DoNotOptimize(Copied(ContentNode::Parse(Text())));
}

void JsonDeserialize(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(QM::Json::Deserialize(Text(), false));
}

void JsonSerialize(benchmark::State& state) {
    // Parsed ahead of the loop, so the timing covers the writing alone.
    const DataValue value = QM::Json::Deserialize(Text(), false);
    for (auto _ : state) benchmark::DoNotOptimize(QM::Json::Serialize(value));
}

BENCHMARK(ContentParserAndCopy)->Unit(benchmark::kMillisecond);
BENCHMARK(JsonDeserialize)->Unit(benchmark::kMillisecond);
BENCHMARK(JsonSerialize)->Unit(benchmark::kMillisecond);

}  // namespace
