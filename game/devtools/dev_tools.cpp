#include "game/devtools/dev_tools.h"

#include "engine/content/developer_files.h"

void DevTools::Register() {
    engine::DeveloperFiles::Find();
}

void DevTools::Start() {}
