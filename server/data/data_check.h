#pragma once

#include <cstdint>
#include <limits>
#include <string>
#include <string_view>
#include <vector>

#include "services/json.h"

namespace server {

using services::Json;

// A place in a data file while it is checked. Each question notes a fault when the value doesn't fit, and answers
// with something harmless, so that one run finds all faults.
class DataCheck {
public:
    static constexpr int64_t kLargest = std::numeric_limits<int32_t>::max();  // what clients read numbers into

    DataCheck(const Json& value, std::string place, std::vector<std::string>& faults)
        : m_value(&value), m_place(std::move(place)), m_faults(&faults) {}

    DataCheck operator[](std::string_view member) const;
    std::vector<DataCheck> Items(size_t least = 0, size_t most = SIZE_MAX) const;
    std::vector<std::pair<std::string, DataCheck>> Members() const;
    int64_t Int(int64_t least = 0, int64_t most = kLargest) const;
    double Number(double least, double most) const;
    bool Bool() const;
    const std::string& Text() const;  // not empty
    int64_t Day() const;              // such as "2026-01-31"; when it begins
    const Json& Value() const { return *m_value; }

    void Require(bool holds, std::string_view fault) const;

private:
    const Json* m_value;
    std::string m_place;
    std::vector<std::string>* m_faults;
};

}  // namespace server
