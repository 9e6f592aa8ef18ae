#pragma once

#include "engine/objects/component.h"
#include "game/ui/text/binding_reference.h"

// Copies one member of a source, a data view as a rule, to one member of a widget: when it is enabled, and after all
// updates of each frame in which the source was marked as changed.
//
//     { "class": "DataBinding", "m_source": "*/View.Gold", "m_target": "*/Amount.text", "m_formatterID": "NumericInt" }
class DataBinding : public engine::Component {
public:
    enum class FormatterID {
        None = 0,
        FixedPoint0 = 1,  // 1234, with that many decimals
        FixedPoint1 = 2,
        FixedPoint2 = 3,
        NumericInt = 10,  // 1,234
        Numeric0 = 11,
        Numeric1 = 12,
        Numeric2 = 13,
        Percent = 20,  // of 0 to 1
        NegateBool = 30,
        NegateFloat = 31,
        NegateInt = 32,
        GradientStart = 41,
        GradientEnd = 42,
    };

    static void Describe(engine::TypeBuilder<DataBinding>& type);

    static void MarkChanged(const engine::Component& component);
    // An input of another kind than the formatter's passes unchanged.
    static engine::Value Format(FormatterID formatter, const engine::Value& input);

    void Refresh();
    bool HasAppliedValue() const { return m_hasAppliedValue; }

    // Another source counts for marks from the next enabling on.
    BindingReference& Source() { return m_source; }
    BindingReference& Target() { return m_target; }
    engine::Object* SourceObject() const { return m_source.Object(); }
    engine::Object* TargetObject() const { return m_target.Object(); }

    void OnEnabled() override;
    void OnDisabled() override;

private:
    BindingReference m_source;
    BindingTarget m_target;
    FormatterID m_formatterID = FormatterID::None;
    bool m_autoRefreshOnEnable = true;  // without it, a screen that is being shown waits for the first mark

    bool m_hasAppliedValue = false;
};
const engine::EnumTable& EnumTableOf(DataBinding::FormatterID);

// Base of the components that offer data to bindings, as members that they describe.
class DataBindingView : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<DataBindingView>& type);

protected:
    void RefreshBindings() const { DataBinding::MarkChanged(*this); }  // call it when the data has changed
};
