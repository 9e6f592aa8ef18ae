#include "game/ui/screens/screen_checks.h"

#include <algorithm>
#include <set>

#include "engine/content/objects_in_file.h"
#include "game/ui/dialogs/dialog_object_tracker.h"
#include "game/ui/overlays/base_overlay.h"
#include "game/ui/screens/screen_manager.h"
#include "game/ui/tweens/tweener_group.h"

namespace {

template <class Base>
bool IsExactNameOfA(const std::string& name) {
    const engine::TypeInfo* const type = engine::TypeRegistry::Find(name);
    return type && type->IsA(engine::TypeInfo::Of<Base>()) && (type->ShortName() == name || type->FullName() == name);
}

bool NeverFinishes(const Tweenable_Base* tween) {
    if (const auto* const single = dynamic_cast<const Tweener*>(tween)) return single->Loops();
    const auto* const group = dynamic_cast<const TweenerGroup*>(tween);
    return group && std::ranges::any_of(group->Tweeners, NeverFinishes, &engine::Ref<Tweener>::Get);
}

class ScreenCheck {
public:
    std::vector<std::string> Run() {
        for (const std::string& path : engine::Content::Paths("")) CheckFile(path);
        if (m_trackerFile.empty()) return m_faults;
        CheckTemplatesFoundByName();
        CheckEveryKindHasOne();
        return m_faults;
    }

private:
    void Fault(const std::string& what) { m_faults.push_back("content/" + m_file + ".json: " + what); }

    void CheckFile(const std::string& path) {
        m_file = path;
        for (engine::Object* loaded : engine::ObjectsInFile(path)) {
            if (const auto* const root = dynamic_cast<engine::SceneObject*>(loaded)) CheckTree(*root);
            if (const auto* const manifest = dynamic_cast<ScreenManifest*>(loaded)) CheckManifest(*manifest);
        }
    }

    void CheckTree(const engine::SceneObject& root) {
        constexpr engine::Inactive c_all = engine::Inactive::Include;
        for (const BaseUI* ui : root.GetComponentsBelow<BaseUI>(c_all)) {
            for (const ScreenTweenersGroup& group : ui->TweenerGroups()) CheckWaitedFor(*ui, group.Tweeners);
        }
        for (const UIPanel* panel : root.GetComponentsBelow<UIPanel>(c_all)) CheckWaitedFor(*panel, panel->Tweeners());
        for (const BaseScreen* screen : root.GetComponentsBelow<BaseScreen>(c_all)) {
            for (const std::string& name : screen->RequiredOverlays()) {
                if (!IsExactNameOfA<BaseOverlay>(name)) Fault(screen->Name() + ": no overlay \"" + name + "\"");
            }
        }
        for (const auto* tracker : root.GetComponentsBelow<DialogObjectTracker>(c_all)) CheckTemplates(*tracker);
    }

    template <class Tween>
    void CheckWaitedFor(const engine::Component& waiting, const std::vector<engine::Ref<Tween>>& tweens) {
        for (const engine::Ref<Tween>& tween : tweens) {
            if (NeverFinishes(tween.Get())) Fault(waiting.Name() + ": waits for the looping tween of " + tween->Name());
        }
    }

    void CheckManifest(const ScreenManifest& manifest) {
        for (const ScreenManifest::ManifestMapping& mapping : manifest.GetAllMappings())
            CheckMapping(mapping.SceneAsset());
        for (const ScreenManifest::ScreenTransitionInfo& transition : manifest.Transitions()) {
            for (const std::string& name : {transition.SourceScreenType(), transition.DestScreenType()}) {
                if (name.empty() || name == ScreenManifest::c_noScreen || IsExactNameOfA<BaseScreen>(name)) continue;
                Fault("no screen \"" + name + "\"");
            }
        }
    }

    void CheckMapping(const ScreenSceneProxy& mapped) {
        const ScreenType type = mapped.ScreenType();
        const std::string screen = "screen \"" + mapped.ScreenTypeName() + "\"", scene = mapped.SceneName();
        if (!type || !type->IsA(engine::TypeInfo::Of<BaseScreen>())) return Fault("no " + screen);
        if (!engine::Content::HasScene(scene)) return Fault("no scene \"" + scene + "\"");
        for (const engine::SceneObject* root : engine::Content::LoadScene(scene)) {
            for (const BaseScreen* held : root->GetComponentsBelow<BaseScreen>(engine::Inactive::Include)) {
                if (&held->Type() == type) return;
            }
        }
        Fault("the scene \"" + scene + "\" holds no " + screen);
    }

    // One in a bundle can't be looked into from here: it stands for the panel that its name says.
    void CheckTemplates(const DialogObjectTracker& tracker) {
        m_trackerFile = m_file;
        std::set<std::string> names;
        for (QM::AssetResource listed : tracker.Templates()) {
            const std::string name = listed.AssetName();
            if (!names.insert(name).second) Fault("the dialog template \"" + name + "\" is listed twice");
            if (!listed.IsFromResources()) {
                m_panels.insert("UIDialog" + name.substr(std::min(name.find('_'), name.size())));
            } else if (const UIDialog* const panel = engine::ResourceAs<UIDialog>(listed.Load())) {
                m_panels.emplace(panel->Type().ShortName());
            } else {
                Fault("no dialog template \"" + name + "\"");
            }
        }
    }

    // A definition asks for "DLG_Info" or, with a skin, for "DLG_Info_Frost".
    void CheckTemplatesFoundByName() {
        for (const std::string& path : engine::Content::Paths("resources/Dialogs")) {
            const std::string name = path.substr(path.rfind('/') + 1);
            if (!name.starts_with("DLG_")) continue;
            m_file = path;
            const UIDialog* const panel = engine::ResourceAs<UIDialog>(engine::Content::Load(path));
            if (!panel) {
                Fault("no dialog");
                continue;
            }
            const std::string kind(panel->Type().ShortName());
            const std::string asked = "DLG" + kind.substr(std::min(kind.find('_'), kind.size()));
            if (name != asked && !name.starts_with(asked + "_")) Fault("a " + kind + " is looked for as " + asked);
            m_panels.insert(kind);
        }
    }

    // A class from which others derive needs no template of its own.
    void CheckEveryKindHasOne() {
        m_file = m_trackerFile;
        std::vector<const engine::TypeInfo*> panels;
        for (const engine::TypeRegistry::Module& module : engine::TypeRegistry::Modules()) {
            for (const engine::TypeInfo* type : module.types) {
                if (type->IsA(engine::TypeInfo::Of<UIDialog>())) panels.push_back(type);
            }
        }
        for (const engine::TypeInfo* panel : panels) {
            const std::string name(panel->ShortName());
            const bool isBase = std::ranges::find(panels, panel, &engine::TypeInfo::Base) != panels.end();
            if (isBase || panel->IsAbstract() || m_panels.contains(name)) continue;
            Fault("no template for the dialog " + name);
        }
    }

    std::string m_file;
    std::string m_trackerFile;
    std::set<std::string> m_panels;
    std::vector<std::string> m_faults;
};

}  // namespace

std::vector<std::string> CheckScreensAndDialogs() {
    return ScreenCheck().Run();
}
