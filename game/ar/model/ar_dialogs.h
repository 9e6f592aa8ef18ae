/*
 * Ties each dialog's definition to its instance type and its panel class. Every alias stands
 * before the definition that inherits through it, and writes "class" before both names, which
 * declares them on the spot. So no panel's header is needed here, and a definition can be an
 * argument of its own base. The definitions are empty: what they can do comes from
 * DialogDefinition_Base.
 */
#pragma once

#include "game/ui/dialogs/dialog_definition.h"
#include "game/ui/dialogs/dialog_instance.h"

// The dialogs of augmented reality. None has anything to tell its panel.

using DialogInstance_ARFrontEndOptions =
    DialogInstance<class UIDialog_ARFrontEndOptions, class DialogDefinition_ARFrontEndOptions>;
class DialogDefinition_ARFrontEndOptions : public DialogDefinition_Base<DialogInstance_ARFrontEndOptions> {};

using DialogInstance_ARShareExperience =
    DialogInstance<class UIDialog_ARShareExperience, class DialogDefinition_ARShareExperience>;
class DialogDefinition_ARShareExperience : public DialogDefinition_Base<DialogInstance_ARShareExperience> {};

using DialogInstance_ARMocapInstructions =
    DialogInstance<class UIDialog_ARMocapInstructions, class DialogDefinition_ARMocapInstructions>;
class DialogDefinition_ARMocapInstructions : public DialogDefinition_Base<DialogInstance_ARMocapInstructions> {};

using DialogInstance_ARUnitViewerInstructions =
    DialogInstance<class UIDialog_ARUnitViewerInstructions, class DialogDefinition_ARUnitViewerInstructions>;
class DialogDefinition_ARUnitViewerInstructions
    : public DialogDefinition_Base<DialogInstance_ARUnitViewerInstructions> {};

using DialogInstance_ArLocalMultiplayer =
    DialogInstance<class UIDialog_ArLocalMultiplayer, class DialogDefinition_ArLocalMultiplayer>;
class DialogDefinition_ArLocalMultiplayer : public DialogDefinition_Base<DialogInstance_ArLocalMultiplayer> {};
