/*
 * Builds a list of assets from content records, choosing each one's class by its "class" text
 * through the TypeRegistry. A record whose class is absent, unknown, abstract or not a kind of the
 * base is reported and skipped, so the others still load and the result can be shorter than the
 * content.
 */
#include "engine/shown/inline_assets.h"

#include "engine/content/loading.h"

namespace engine {

std::vector<std::shared_ptr<Asset>> LoadInlineAssets(const ContentNode& node, const TypeInfo& base, Loading& loading) {
    std::vector<std::shared_ptr<Asset>> assets;
    if (!ExpectList(node, loading)) return assets;
    for (std::size_t i = 0; i < node.Items().size(); ++i) {
        const Loading::Place place(loading, i);
        const ContentNode& item = node.Items()[i];
        const ContentNode* const className = item.Find("class");
        if (!className || !className->IsText()) {
            loading.Fault("a " + base.FullName() + " needs its \"class\"");
            continue;
        }
        const TypeInfo* const type = TypeRegistry::Find(className->Text());
        if (!type || !type->IsA(base) || type->IsAbstract()) {
            loading.Fault("no " + base.FullName() + " \"" + className->Text() + "\"");
            continue;
        }
        // The cast relies on the IsA check above and on the base being an Asset class, as
        // FieldKind demands. The shared pointer takes over what Create made.
        const std::shared_ptr<Asset> asset(static_cast<Asset*>(type->Create().release()));
        if (const ContentNode* const name = item.Find("name")) asset->SetName(name->Text());
        loading.LoadFields(*type, static_cast<Object*>(asset.get()), item, {"class", "name"});
        assets.push_back(asset);
    }
    return assets;
}

}  // namespace engine
