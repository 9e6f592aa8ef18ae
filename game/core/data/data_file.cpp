/*
 * Turns a node of the content, with everything below it, into a DataValue. Simple kinds are copied
 * straight across, while lists and objects call Load again for each child. An object whose member
 * "a" is the list 1, null becomes a map in which "a" holds a list of two values.
 */
#include "game/core/data/data_file.h"

#include "game/core/data/data_object.h"
#include "game/core/data/json.h"

void engine::FieldKind<QM::DataValue>::Load(const ContentNode& node, QM::DataValue& value, Loading& loading) {
    switch (node.GetKind()) {
        case ContentNode::Kind::Null:
            value = nullptr;
            break;
        case ContentNode::Kind::Bool:
            value = node.Bool();
            break;
        case ContentNode::Kind::Integer:
            value = node.Integer();
            break;
        case ContentNode::Kind::Decimal:
            // Digit by digit, as the same number from the backend is read: both must give the same match.
            value = QM::Json::Deserialize(node.DecimalAsWritten(), true);
            break;
        case ContentNode::Kind::Text:
            value = node.Text();
            break;
        case ContentNode::Kind::List: {
            // Made at its full size first, so that each item is loaded into its own place and the
            // order is kept.
            const auto list = std::make_shared<QM::DataList>(node.Items().size());
            for (std::size_t i = 0; i < list->size(); ++i) Load(node.Items()[i], (*list)[i], loading);
            value = list;
            break;
        }
        case ContentNode::Kind::Object: {
            const auto map = std::make_shared<QM::DataMap>();
            // The index makes the entry for the name, and the nested Load then fills it in place.
            for (const auto& [name, member] : node.Members()) Load(member, (*map)[name], loading);
            value = map;
            break;
        }
    }
}
