/*
 * Reads the same JSON numbers once from a content file and once as a served data object, and
 * requires equal fixed-point values from both.
 */
#include "game/core/data/data_file.h"

#include <gtest/gtest.h>

#include "engine/base/reset.h"
#include "engine/device/data_folder.h"
#include "game/core/core_types.h"
#include "game/core/data/data_object.h"

TEST(DataFile, ReadsDecimalsAsThoseFromTheBackendAreRead) {
    QM::RegisterCoreTypes();
    const std::string numbers = R"({"a": 1.3, "b": -0.07, "c": 12.3456789})";
    engine::WriteFileSafely(engine::DataFolder::Path() / "numbers.json",
                            R"({"asset": "DataFile", "data": )" + numbers + "}");
    engine::Content::Open(engine::DataFolder::Path());
    const auto& file = dynamic_cast<const QM::DataFile&>(*engine::Content::Load("numbers"));
    const QM::DataMap& local = *std::get<std::shared_ptr<QM::DataMap>>(file.data);
    const QM::QMDataObject served{std::string_view(numbers)};
    for (const auto& [name, value] : local) EXPECT_EQ(std::get<Fixed>(value), served.GetFixed(name)) << name;
    // 1.3 * 4096 is 5324.8, which is rounded to 5325; cutting off the fraction would give 5324.
    EXPECT_EQ(served.GetFixed("a").RawValue, 5325);
    engine::ResetProcess();
}
