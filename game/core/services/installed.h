#pragma once

#include <string>
#include <typeinfo>
#include <vector>

namespace QM {

// Knows every service that is handed in, whatever its class.
class InstalledServices {
public:
    // By class name, sorted: those for which the version that does nothing answers.
    static std::vector<std::string> NotHandedIn();

private:
    template <class>
    friend class Installed;
    static bool Add(const std::type_info& service, void*& handedIn);
};

// Base of an abstract class that a higher folder implements and hands in: class MatchView : public
// Installed<MatchView>. It is never absent: until then, after null and after a reset of the process, the class itself
// answers.
template <class Service>
class Installed {
public:
    static Service& Get() {
        static Service doesNothing;
        return IsHandedIn() ? *static_cast<Service*>(HandedIn()) : doesNothing;
    }
    static void Set(Service* service) { HandedIn() = service; }
    static bool IsHandedIn() { return HandedIn() != nullptr; }

private:
    static void*& HandedIn() {
        static_cast<void>(s_known);  // a template's variable exists only once it is named
        return s_handedIn;
    }

    inline static void* s_handedIn = nullptr;
    inline static const bool s_known = InstalledServices::Add(typeid(Service), s_handedIn);  // as the program starts
};

}  // namespace QM
