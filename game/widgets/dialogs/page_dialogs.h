/*
 * Holds what the page dialogs need to open: titles, button texts and an address, or nothing but
 * the localization flag and a skin. The caller says each time whether the texts are already
 * localized, and the definitions pass that on to the base unchanged.
 */
#pragma once

#include <string>
#include <utility>

#include "game/ui/dialogs/dialog_definition.h"
#include "game/ui/dialogs/dialog_instance.h"

// Dialogs that show pages to read. Their panels belong to the features that open them.

using DialogInstance_EmbeddedWebView =
    DialogInstance<class UIDialog_EmbeddedWebView, class DialogDefinition_EmbeddedWebView>;

// News and help.
class DialogDefinition_EmbeddedWebView : public DialogDefinition_Base<DialogInstance_EmbeddedWebView> {
public:
    // Four strings follow one another, so a swapped pair would compile; the order is title, first
    // button, second button, address. They are moved in, and the definition owns them.
    DialogDefinition_EmbeddedWebView(bool preLocalised, std::string pageTitle, std::string button1Text,
                                     std::string button2Text, std::string url, engine::Ref<UIStyle_Dialog> skin = {})
        : DialogDefinition_Base(preLocalised, skin),
          PageTitle(std::move(pageTitle)),
          Button1Text(std::move(button1Text)),
          Button2Text(std::move(button2Text)),
          Url(std::move(url)) {}

    std::string PageTitle, Button1Text, Button2Text, Url;
};

// Tells the two ways of fetching a page apart for the dialog below, which stores the choice beside
// the address.
enum class GDPRDownloadMethod { Webpage, S3 };

using DialogInstance_GDPRWebView = DialogInstance<class UIDialog_GDPRWebView, class DialogDefinition_GDPRWebView>;

// The privacy policy and the terms of use.
class DialogDefinition_GDPRWebView : public DialogDefinition_Base<DialogInstance_GDPRWebView> {
public:
    // The method has no default and stands before the skin, so a caller cannot leave it out by
    // mistake.
    DialogDefinition_GDPRWebView(bool preLocalised, std::string pageTitle, std::string button1Text,
                                 std::string button2Text, std::string url, GDPRDownloadMethod downloadMethod,
                                 engine::Ref<UIStyle_Dialog> skin = {})
        : DialogDefinition_Base(preLocalised, skin),
          PageTitle(std::move(pageTitle)),
          Button1Text(std::move(button1Text)),
          Button2Text(std::move(button2Text)),
          Url(std::move(url)),
          DownloadMethod(downloadMethod) {}

    std::string PageTitle, Button1Text, Button2Text, Url;
    GDPRDownloadMethod DownloadMethod;
};

using DialogInstance_WhatsNew = DialogInstance<class UIDialog_WhatsNew, class DialogDefinition_WhatsNew>;

class DialogDefinition_WhatsNew : public DialogDefinition_Base<DialogInstance_WhatsNew> {
public:
    // Only the flag must be given; explicit keeps a bare bool from becoming a dialog.
    explicit DialogDefinition_WhatsNew(bool preLocalised, engine::Ref<UIStyle_Dialog> skin = {})
        : DialogDefinition_Base(preLocalised, skin) {}
};
