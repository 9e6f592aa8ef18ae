/*
 * Evaluates curves made of keys with slopes, and reads them from content. A Curve sorts its keys
 * when it is made, and Evaluate relies on that order to find the two keys around a time and blend
 * between them. Loading accepts the short forms and key lists, and works out the slopes for keys
 * that don't give any.
 */
#include "engine/shown/motion/curve.h"

#include <algorithm>

#include "engine/base/math.h"
#include "engine/content/loading.h"

namespace engine {

namespace {

// Two keys at the same time have no slope to speak of; 0 avoids the division.
float Slope(const CurveKey& from, const CurveKey& to) {
    return to.time > from.time ? (to.value - from.value) / (to.time - from.time) : 0.0f;
}

// Cubic through both keys, with the slopes that they ask for.
float Between(const CurveKey& from, const CurveKey& to, float time) {
    const float length = to.time - from.time;
    if (length <= 0) return to.value;
    const float t = (time - from.time) / length;
    const float t2 = t * t, t3 = t2 * t;
    // The slopes are per unit of time while t runs from 0 to 1, hence the factor `length`. From
    // value 0 at time 0 to value 4 at time 2 with flat slopes, time 1 gives t = 0.5 and a weight
    // of 0.75 - 0.25 = 0.5 for the second key: 2.
    return (2 * t3 - 3 * t2 + 1) * from.value + (t3 - 2 * t2 + t) * length * from.outTangent +
           (3 * t2 - 2 * t3) * to.value + (t3 - t2) * length * to.inTangent;
}

bool ReadKey(const ContentNode& node, CurveKey& key, bool& straight) {
    const std::vector<ContentNode>& numbers = node.Items();
    if (!node.IsList() || (numbers.size() != 2 && numbers.size() != 4)) return false;
    if (!std::all_of(numbers.begin(), numbers.end(), [](const ContentNode& n) { return n.IsNumber(); })) return false;
    key.time = static_cast<float>(numbers[0].Number());
    key.value = static_cast<float>(numbers[1].Number());
    // A key of two numbers leaves its slopes at 0 for now; they depend on its neighbours, which
    // Load knows only later.
    straight = numbers.size() == 2;
    if (straight) return true;
    key.inTangent = static_cast<float>(numbers[2].Number());
    key.outTangent = static_cast<float>(numbers[3].Number());
    return true;
}

}  // namespace

Curve::Curve(std::vector<CurveKey> keys) : m_keys(std::move(keys)) {
    // Stable, so that keys at the same time keep the order they were given in: that pair makes a
    // jump, and its order decides the direction.
    std::stable_sort(m_keys.begin(), m_keys.end(),
                     [](const CurveKey& a, const CurveKey& b) { return a.time < b.time; });
}

Curve Curve::Constant(float value) {
    return Curve({{0, value, 0, 0}});
}

Curve Curve::Linear(float startTime, float startValue, float endTime, float endValue) {
    // With the slope of the line itself at both ends, the cubic becomes that straight line.
    const float slope = Slope({startTime, startValue, 0, 0}, {endTime, endValue, 0, 0});
    return Curve({{startTime, startValue, slope, slope}, {endTime, endValue, slope, slope}});
}

Curve Curve::EaseInOut(float startTime, float startValue, float endTime, float endValue) {
    return Curve({{startTime, startValue, 0, 0}, {endTime, endValue, 0, 0}});
}

float Curve::Evaluate(float time) const {
    if (m_keys.empty()) return 0;
    if (time <= m_keys.front().time) return m_keys.front().value;
    if (time >= m_keys.back().time) return m_keys.back().value;
    // The checks above leave only times strictly between the first and the last key, so `next` is
    // neither the first key nor the end, and next - 1 exists. At an inner jump the later key's
    // value counts.
    const auto next = std::upper_bound(m_keys.begin(), m_keys.end(), time,
                                       [](float wanted, const CurveKey& key) { return wanted < key.time; });
    return Between(*(next - 1), *next, time);
}

void FieldKind<Curve>::Load(const ContentNode& node, Curve& value, Loading& loading) {
    if (node.IsNumber()) {
        value = Curve::Constant(static_cast<float>(node.Number()));
        return;
    }
    if (node.IsText() && node.Text() == "linear") {
        value = Curve::Linear(0, 0, 1, 1);
        return;
    }
    if (node.IsText() && node.Text() == "easeInOut") {
        value = Curve::EaseInOut(0, 0, 1, 1);
        return;
    }
    if (!node.IsList()) {
        loading.Fault("a curve is a number, \"linear\", \"easeInOut\" or a list of keys");
        return;
    }

    struct ReadKeys {
        std::vector<CurveKey> keys;
        std::vector<bool> straight;
    } read;
    for (std::size_t i = 0; i < node.Items().size(); ++i) {
        const Loading::Place place(loading, i);
        CurveKey key;
        bool straight = false;
        if (!ReadKey(node.Items()[i], key, straight)) {
            loading.Fault("a key is [time, value] or [time, value, inTangent, outTangent]");
            return;
        }
        // Equal times are allowed, as they make a jump. The constructor would sort earlier ones
        // silently, so they are caught here. After a fault `value` keeps what it had.
        if (!read.keys.empty() && key.time < read.keys.back().time) {
            loading.Fault("this key lies before the one above it");
            return;
        }
        read.keys.push_back(key);
        read.straight.push_back(straight);
    }
    // A second pass, because an outgoing slope needs the following key. For [0, 0], [1, 2], [3, 2]
    // the middle key arrives with 2 and leaves with 0. The outer slopes of the first and last key
    // stay 0 and are never used. Slopes given in content are left alone, so a stretch next to such
    // a key may still bend.
    for (std::size_t i = 0; i < read.keys.size(); ++i) {
        if (!read.straight[i]) continue;
        if (i > 0) read.keys[i].inTangent = Slope(read.keys[i - 1], read.keys[i]);
        if (i + 1 < read.keys.size()) read.keys[i].outTangent = Slope(read.keys[i], read.keys[i + 1]);
    }
    value = Curve(std::move(read.keys));
}

}  // namespace engine
