/*
 * Holds what the definitions of all dialogs have in common, above all how a definition's class and
 * skin give the name of its dialog object. That name follows from the C++ class at run time, so
 * renaming a definition class also changes the object it asks for. Enqueuing passes an instance on
 * to the dialog manager.
 */
#include "game/ui/dialogs/dialog_definition.h"

#include <cxxabi.h>

#include <cstdlib>
#include <typeinfo>

#include "game/core/text/unicode.h"
#include "game/ui/dialogs/dialog_manager.h"

namespace {

// Without the namespaces and classes around it.
std::string SimpleClassName(const std::type_info& type) {
    // The demangled name is allocated with malloc and has to be released with free. When
    // demangling fails the result is null, and the raw name is used.
    const std::unique_ptr<char, decltype(&std::free)> readable(
        abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), &std::free);
    const std::string name = readable ? readable.get() : type.name();
    // With no colon, rfind gives npos, and adding 1 wraps to 0, so the whole name is kept.
    return name.substr(name.rfind(':') + 1);
}

}  // namespace

void UIStyle_Dialog::Describe(engine::TypeBuilder<UIStyle_Dialog>& type) {
    type.Class<engine::Asset>("UIStyle_Dialog");
}

void DialogDefinitionAsset_Base::Describe(engine::TypeBuilder<DialogDefinitionAsset_Base>& type) {
    type.Class<engine::Asset>("DialogDefinitionAsset_Base");
}

void DialogDefinition_Base<>::Describe(engine::TypeBuilder<DialogDefinition_Base>& type) {
    type.Record("DialogDefinition_Base");
    ENGINE_FIELDS(PreLocalized, Skin, AudioOnShow, AudioMixerSnapshotID, SnapshotTransitionTime,
                  OverrideBackgroundClosesDialog, BackgroundClosesDialog, BackgroundMaxAlpha, BackgroundFadeInDuration);
}

DialogDefinition_Base<>::DialogDefinition_Base(bool preLocalized, engine::Ref<UIStyle_Dialog> skin,
                                               bool overrideBackgroundClosesDialog, bool backgroundClosesDialog,
                                               float backgroundMaxAlpha, float backgroundFadeInDuration)
    : PreLocalized(preLocalized),
      Skin(skin),
      OverrideBackgroundClosesDialog(overrideBackgroundClosesDialog),
      BackgroundClosesDialog(backgroundClosesDialog),
      BackgroundMaxAlpha(backgroundMaxAlpha),
      BackgroundFadeInDuration(backgroundFadeInDuration) {}

std::string DialogDefinition_Base<>::ClassName() const {
    // Applied to the object, typeid gives the derived class and not this base.
    return SimpleClassName(typeid(*this));
}

std::string DialogDefinition_Base<>::GetDialogObjectName() const {
    constexpr std::string_view c_prefix = "DialogDefinition_";
    std::string kind = ClassName();
    // Takes the prefix out wherever it occurs, not just at the start. DialogDefinition_Confirm
    // with a skin named Gold gives DLG_Confirm_Gold. With no skin, or one named Default in any
    // case, it gives DLG_Confirm.
    for (std::size_t at; (at = kind.find(c_prefix)) != std::string::npos;) kind.erase(at, c_prefix.size());
    const bool hasOwnSkin = Skin && QM::FoldCase(Skin->Name()) != "default";
    return "DLG_" + kind + (hasOwnSkin ? "_" + Skin->Name() : "");
}

void DialogDefinition_Base<>::Enqueue(const DialogInstancePtr& instance, DialogQueuePosition queuePosition) {
    // Without a manager the instance is dropped, and the caller isn't told.
    if (const auto manager = UIDialogManager::Instance()) manager->Insert(instance, queuePosition);
}
