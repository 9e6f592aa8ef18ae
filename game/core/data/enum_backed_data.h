#pragma once

#include <algorithm>
#include <map>
#include <optional>
#include <vector>

#include "game/core/settings/settings_asset.h"

namespace QM {

// A table with one row for each member of an enumeration, such as the pictures and colours of each currency. A row
// tells its member through Index() and SetIndex().
template <class DerivedType, engine::TabledEnum EnumType, class DataType>
class EnumBackedSingletonDataDictionary : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<EnumBackedSingletonDataDictionary>& type) {
        type.template Class<engine::Asset>("QM.EnumBackedSingletonDataDictionary");
        ENGINE_FIELDS(m_data);
    }

    static DerivedType* Instance() { return Shared().Get(); }

    // Built once: the first row of each member that is not excluded.
    static const std::map<EnumType, DataType>& Dict() {
        if (!s_runtimeDictionary) {
            DerivedType* instance = Instance();
            if (!instance) {
                throw engine::Error("no resource \"Data/" +
                                    std::string(engine::TypeInfo::Of<DerivedType>().ShortName()) + "\"");
            }
            s_runtimeDictionary.emplace();
            for (const DataType& row : instance->m_data) {
                if (!instance->ShouldExclude(row.Index())) s_runtimeDictionary->emplace(row.Index(), row);
            }
        }
        return *s_runtimeDictionary;
    }

    // Raises an error for a member without a row.
    static const DataType& GetDataByType(EnumType lookup) {
        const auto found = Dict().find(lookup);
        if (found != Dict().end()) return found->second;
        throw engine::Error("no row for \"" + std::string(engine::EnumName(lookup)) + "\" in " +
                            std::string(engine::TypeInfo::Of<DerivedType>().ShortName()));
    }

    // For tools: one row for each member, the first one kept where there are several.
    void CompleteRows() {
        for (const engine::EnumMember& member : EnumTableOf(EnumType{}).members) {
            const auto key = static_cast<EnumType>(member.number);
            if (ShouldExclude(key)) continue;
            const auto isOfMember = [&](const DataType& row) { return row.Index() == key; };
            const auto first = std::find_if(m_data.begin(), m_data.end(), isOfMember);
            if (first == m_data.end()) {
                m_data.emplace_back().SetIndex(key);
            } else {
                m_data.erase(std::remove_if(first + 1, m_data.end(), isOfMember), m_data.end());
            }
        }
    }

    std::vector<DataType> m_data;

protected:
    virtual bool ShouldExclude(EnumType member) const = 0;

private:
    static SharedAsset<DerivedType>& Shared() {
        static SharedAsset<DerivedType> shared = [] {
            engine::OnReset([] { s_runtimeDictionary.reset(); });
            return SharedAsset<DerivedType>("Data/" + std::string(engine::TypeInfo::Of<DerivedType>().ShortName()));
        }();
        return shared;
    }

    inline static std::optional<std::map<EnumType, DataType>> s_runtimeDictionary;
};

}  // namespace QM
