/*
 * Helpers that tolerate an absent widget part, add a missing component or run a callback a single
 * time.
 */
#pragma once

#include <concepts>
#include <functional>
#include <string>
#include <utility>

#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"

// Most parts of a widget are optional in its template.

inline void ShowPart(const engine::Ref<engine::SceneObject>& part, bool shown) {
    if (part) part->SetActive(shown);
}

template <std::derived_from<engine::Component> T>
void ShowPart(const engine::Ref<T>& part, bool shown) {
    if (part) part->sceneObject().SetActive(shown);
}

template <class Label>
void WriteLabel(const engine::Ref<Label>& label, const std::string& text) {
    if (label) label->SetText(text);
}

template <class T>
T& FindOrAddComponent(engine::SceneObject& object) {
    // An existing component is reused, so a repeated call doesn't add a second one.
    T* const found = object.GetComponent<T>();
    return found ? *found : object.AddComponent<T>();
}

// The callback may set the next one.
inline void CallOnce(std::function<void()>& callback) {
    // The variable is emptied before the call: a callback that stores a successor there would
    // otherwise see it wiped.
    if (const std::function<void()> taken = std::exchange(callback, nullptr)) taken();
}
