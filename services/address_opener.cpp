#include "services/address_opener.h"

#include "engine/base/log.h"
#include "engine/base/process_state.h"
#include "engine/window/window_browser.h"

namespace services {

namespace {

struct OpenedAddresses {
    std::vector<std::string> all;
};

}  // namespace

void AddressOpener::Open(const std::string& address) {
    if (!address.starts_with("https://") && !address.starts_with("http://") && !address.starts_with("mailto:")) {
        return engine::Log(engine::LogLevel::Error, "\"" + address + "\" is no address of a web page or mail");
    }
    engine::ProcessState<OpenedAddresses>().all.push_back(address);
    engine::ShowInBrowser(address);
}

const std::vector<std::string>& AddressOpener::Opened() {
    return engine::ProcessState<OpenedAddresses>().all;
}

}  // namespace services
