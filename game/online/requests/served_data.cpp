#include "game/online/requests/served_data.h"

#include "engine/content/content.h"
#include "game/core/data/data_file.h"
#include "game/online/requests/record.h"

services::Json ServedData(const std::string& name) {
    const auto* const file = dynamic_cast<const QM::DataFile*>(engine::Content::Load("server/" + name));
    return file && file->data.Map() ? ToJson(*file->data.Map()) : services::Json();
}
