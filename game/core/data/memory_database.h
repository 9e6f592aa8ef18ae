#pragma once

#include <algorithm>
#include <concepts>
#include <deque>
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/error.h"
#include "engine/base/process_state.h"
#include "engine/types/enum_table.h"
#include "game/core/messages/bound_callback.h"

namespace QM {

// Says which record is meant, by value: a leaderboard of this type around the player, say. T is the class itself.
template <class T>
class DataContext {
public:
    virtual ~DataContext() = default;
    virtual bool IsEquals(const T& other) const = 0;
};

enum class DataQuality { Good, Stale, MissingOrInvalid };

inline const engine::EnumTable& EnumTableOf(DataQuality) {
    static constexpr engine::EnumMember members[] = {{"Good", 0}, {"Stale", 1}, {"MissingOrInvalid", 2}};
    static constexpr engine::EnumTable table{"DataQuality", members};
    return table;
}

// Judges the cached records of one context type and fetches new ones.
template <class Context, class Record>
class IDataAdapter {
public:
    using Callback = std::function<void(const Context&, std::shared_ptr<Record>)>;

    virtual ~IDataAdapter() = default;
    virtual DataQuality GetDataQuality(const Context& context, const Record* record) const = 0;  // null: none cached
    virtual void Retrieve(const Context& context, Callback callback) = 0;  // answers once, with null on failure
};

// Records fetched from the backend, kept for the next screen that asks for them.
class MemoryDatabase {
public:
    template <class Context, class Record>
    using Callback = BoundCallback<const Context&, const std::shared_ptr<Record>&>;

    template <class Context, class Record>
    static void RegisterAdapter(std::unique_ptr<IDataAdapter<Context, Record>> adapter) {
        Records<Context, Record>::Shared().adapter = std::move(adapter);
    }

    // The cached record, if any, at once. Unless it is good a fetch begins, one at a time for each context. The
    // callback gets the record of every fetch that succeeds from now on.
    template <class Record, class Context>
    static std::shared_ptr<Record> RetrieveRecord(const Context& context, Callback<Context, Record> callback = {});

    template <class Record, class Context>
    static void DevClearRecord(const Context& context) {
        Records<Context, Record>::Shared().At(context).record = nullptr;
    }

private:
    template <class Context, class Record>
    struct Entry {
        Context context;
        std::shared_ptr<Record> record;
        bool isPending = false;
        std::vector<Callback<Context, Record>> callbacks;
    };

    template <class Context, class Record>
    struct Records {
        static_assert(std::derived_from<Context, DataContext<Context>>,
                      "Do not inherit from DataContext, instead inherit from DataContext<T>");

        static Records& Shared() { return engine::ProcessState<Records>(); }

        Entry<Context, Record>& At(const Context& context) {
            for (auto& entry : entries) {
                if (entry.context.IsEquals(context)) return entry;
            }
            return entries.emplace_back(Entry<Context, Record>{context, nullptr, false, {}});
        }

        std::unique_ptr<IDataAdapter<Context, Record>> adapter;
        std::deque<Entry<Context, Record>> entries;  // never removed, so that references last
    };

    template <class Context, class Record>
    static void OnRetrieved(const Context& context, std::shared_ptr<Record> data);
};

template <class Record, class Context>
std::shared_ptr<Record> MemoryDatabase::RetrieveRecord(const Context& context, Callback<Context, Record> callback) {
    auto& records = Records<Context, Record>::Shared();
    if (!records.adapter) throw engine::Error("MemoryDatabase: no adapter fetches this kind of record");
    auto& entry = records.At(context);
    const std::shared_ptr<Record> record = entry.record;
    if (records.adapter->GetDataQuality(context, record.get()) != DataQuality::Good && !entry.isPending) {
        entry.isPending = true;
        records.adapter->Retrieve(context, OnRetrieved<Context, Record>);
    }
    if (callback) {
        if (std::ranges::find(entry.callbacks, callback) == entry.callbacks.end()) entry.callbacks.push_back(callback);
        std::erase_if(entry.callbacks, [](const auto& known) { return !known; });
    }
    return record;
}

template <class Context, class Record>
void MemoryDatabase::OnRetrieved(const Context& context, std::shared_ptr<Record> data) {
    auto& entry = Records<Context, Record>::Shared().At(context);
    entry.isPending = false;
    if (!data) return;
    entry.record = data;
    const auto callbacks = entry.callbacks;  // one of them may ask again
    for (const auto& callback : callbacks) {
        if (callback) callback(context, data);
    }
}

}  // namespace QM
