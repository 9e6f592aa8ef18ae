/*
 * Turns the arguments into a function that is run later. Each Add function declares options bound
 * to a shared object, and the function to run holds the same object. A subcommand's callback puts
 * its function into the chosen one, which starts out as the game itself. So parsing only fills
 * values and picks; the work begins when the caller of ReadCommandLine calls what it got.
 */
#include "apps/corvane/command_line.h"

#include <CLI/CLI.hpp>
#include <memory>

#include "apps/corvane/content_commands.h"
#include "apps/corvane/match_commands.h"
#include "apps/corvane/play_command.h"
#include "apps/corvane/portraits.h"
#include "apps/corvane/show_command.h"
#include "apps/corvane/sound_commands.h"
#include "services/web_address.h"

namespace {

using Chosen = std::function<int()>;

// The chosen function is held by reference, so it must live until the parse is over. The command
// is returned so that the caller can add options to it.
CLI::App& AddCommand(CLI::App& program, Chosen& chosen, const char* name, const char* what, Chosen run) {
    return *program.add_subcommand(name, what)
                ->group("Tools for developers")
                ->callback([&chosen, run = std::move(run)] { chosen = run; });
}

// CLI11 takes an empty answer as approval and any other text as the fault. A mistyped subcommand
// also ends up as LINK: "mach" fails here, which is why the message speaks of commands too.
std::string FaultOfLink(const std::string& text) {
    return text.starts_with("corvane://") ? ""
                                          : "\"" + text + "\" is no command, nor a link that begins with corvane://";
}

#ifdef CORVANE_CHECKS
std::string FaultOfWebAddress(const std::string& text) {
    const auto address = services::WebAddress::Parse(text);
    // The first test guards the others, as Parse may yield no address. A well-formed one with
    // another scheme, such as ftp, is refused as well.
    const bool isForWeb = address && (address->scheme == "http" || address->scheme == "https");
    return isForWeb ? "" : "\"" + text + "\" is no web address";
}
#endif

// CLI11 keeps only references to the fields, so the object must have a fixed place and a long
// life. The shared pointer gives it both: the function that starts the game holds it after the
// parser is gone.
std::shared_ptr<PlayOptions> AddPlayOptions(CLI::App& program) {
    const auto options = std::make_shared<PlayOptions>();
    BackendOptions& backend = options->backend;
    program.add_option("LINK", options->link, "Where the game opens: corvane://goto/DeckScreen")
        ->check(CLI::Validator(FaultOfLink, "", ""))
        ->type_name("");
    CLI::Option* const server =
        program.add_option("--server", backend.serverAddress, "A corvane-server to use in place of the client's own")
            ->type_name("HOST[:PORT]");
    program.add_option("--trust", backend.trustedCertificate, "That server's certificate, if it signed it itself")
        ->check(CLI::ExistingFile)
        ->needs(server);
    // Excluded with --server because InstallBackend looks at this setting only for the server in
    // its own process; beside a named one it would do nothing.
    program
        .add_flag_callback(
            "--skip-training", [options] { options->backend.teachesNewPlayers = false; },
            "A new player of the client's own server knows everything, and has more cards")
        ->excludes(server);
#ifdef CORVANE_CHECKS
    CLI::Option* const scenario =
        program.add_option("--scenario", options->scenario, "Follows a bot's scenario, and ends with it")
            ->check(CLI::PositiveNumber)
            ->type_name("N");
    program.add_option("--log-to", options->logTo, "A web address that gets its reports")
        ->check(CLI::Validator(FaultOfWebAddress, "", ""))
        ->needs(scenario)
        ->type_name("ADDRESS");
    program
        .add_option("--skip-training-after", options->secondsToSkipLessons,
                    "Wins the lessons' battles for the player, so long after the start")
        ->check(CLI::NonNegativeNumber)
        ->type_name("SECONDS");
#endif
    return options;
}

void AddMatch(CLI::App& program, Chosen& chosen) {
    const auto options = std::make_shared<MatchOptions>();
    CLI::App& match = AddCommand(program, chosen, "match", "Plays a whole match between two computer opponents",
                                 [options] { return PlayMatch(*options); });
    match.add_option("--seed", options->seed, "The same seed is the same match")->capture_default_str();
    // The delimiter splits a single word, so "A,B" arrives as two entries.
    match.add_option("--decks", options->decks, "Blue's and Red's, from content/resources/decks (default: A,B)")
        ->delimiter(',')
        ->type_name("A,B");
    match.add_option("--arena", options->arena, "By the name of its scenery, such as frost (default: meadow)")
        ->type_name("NAME");
    match.add_option("--record", options->recordFile, "Writes the match, for \"replay\"")->type_name("FILE");
    match.add_option("--sound", options->soundFile, "Writes all that is heard as a WAV file, and lists undefined ids")
        ->type_name("FILE");
    match.add_flag("--quiet", options->quiet, "Tells only the result");
    match.add_flag("--window", options->window, "Shows the match as it is played");
    // The transform replaces what was typed by the spelling in the list, so "high" is stored as
    // "High" and later code can compare exactly.
    match.add_option("--quality", options->quality, "The graphics level (default: what suits the machine)")
        ->transform(CLI::IsMember({"Low", "Medium", "High", "Higher", "Ultra"}, CLI::ignore_case))
        ->type_name("LEVEL");
    CLI::Option* const screenshot =
        match.add_option("--screenshot", options->screenshotFile, "Writes a PNG and ends there; needs no display")
            ->type_name("FILE");
    // Without --screenshot there is no picture whose moment could be set, so --at alone is a parse
    // error.
    match.add_option("--at", options->screenshotSeconds, "The moment of that picture")
        ->type_name("SECONDS")
        ->needs(screenshot);
}

void AddSound(CLI::App& program, Chosen& chosen) {
    // The first is the name, the second the output file, which stays empty unless --out is given.
    const auto words = std::make_shared<std::array<std::string, 2>>();
    CLI::App& sound = AddCommand(program, chosen, "sound", "Prints length, peak and loudness of a score",
                                 [words] { return MeasureSound((*words)[0], (*words)[1]); });
    sound.add_option("NAME", (*words)[0], "Its path below content/, or a sound id")->required();
    sound.add_option("--out", (*words)[1], "Writes it as a WAV file")->type_name("FILE");
}

// The three values are shared pointers that the function copies. It reads what they point to only
// when it runs, so it sees the parsed values and not those of the moment it was made.
void AddReplay(CLI::App& program, Chosen& chosen) {
    const auto file = std::make_shared<std::string>();
    const auto soundFile = std::make_shared<std::string>();
    const auto window = std::make_shared<bool>(false);
    CLI::App& replay =
        AddCommand(program, chosen, "replay", "Plays a recorded match, and fails where it runs otherwise",
                   [=] { return PlayReplay(*file, *soundFile, *window); });
    replay.add_flag("--window", *window, "Shows it, with both hands, pause and fast forward");
    replay.add_option("FILE", *file, "What \"match --record\" wrote")->required();
    replay.add_option("--sound", *soundFile, "Writes all that is heard as a WAV file")->type_name("FILE");
}

void AddPackBundles(CLI::App& program, Chosen& chosen) {
    const auto words = std::make_shared<std::array<std::string, 2>>();
    CLI::App& pack =
        AddCommand(program, chosen, "pack-bundles", "Writes the bundles for a server, and the content without them",
                   [words] { return WriteBundles((*words)[0], (*words)[1]); });
    // The first word is the folder, the second the address. Both are required, so WriteBundles
    // never runs with one left out.
    pack.add_option("FOLDER", (*words)[0], "Gets the folders bundles/ and content/")->required();
    pack.add_option("--address", (*words)[1], "Where bundles/ will be served")->type_name("URL")->required();
}

void AddShow(CLI::App& program, Chosen& chosen) {
    const auto options = std::make_shared<ShowOptions>();
    CLI::App& show = AddCommand(program, chosen, "show", "Shows a scene or template of the interface",
                                [options] { return ShowInterface(*options); });
    show.add_option("NAME", options->name, "A scene (Gallery), or a template's path (ui/button)")->required();
    show.add_option("--language", options->language, "en, de, ru or ja")->type_name("L")->capture_default_str();
    show.add_option("--size", options->size, "Of the window, in pixels")->type_name("WxH")->capture_default_str();
    show.add_option("--screenshot", options->screenshotFile, "Writes a PNG and ends there; needs no display")
        ->type_name("FILE");
}

void AddDrawPortraits(CLI::App& program, Chosen& chosen) {
    // Stays empty when no card is named, which stands for all of them.
    const auto cards = std::make_shared<std::vector<std::string>>();
    AddCommand(program, chosen, "draw-portraits", "Draws the cards' pictures from their models into the content",
               [cards] { return DrawPortraits(*cards); })
        .add_option("CARD", *cards, "Only these (default: all)");
}

void AddDrawGoods(CLI::App& program, Chosen& chosen) {
    const auto goods = std::make_shared<std::vector<std::string>>();
    AddCommand(program, chosen, "draw-goods", "Draws the pictures of what the store sells into the content", [goods] {
        return DrawGoods(*goods);
    }).add_option("FILE", *goods, "Only these (default: all)");
}

}  // namespace

std::function<int()> ReadCommandLine(int argc, char** argv) {
    CLI::App program("Corvane, a real-time card battle. Without a subcommand it is the game.", "corvane");
    // At most one subcommand; with none, no callback replaces the game chosen below.
    program.require_subcommand(0, 1);
    const auto options = AddPlayOptions(program);
    // Has to exist before the Add functions, which keep a reference to it in their callbacks.
    Chosen chosen = [options] { return PlayGame(*options); };
    AddMatch(program, chosen);
    AddPackBundles(program, chosen);
    AddReplay(program, chosen);
    AddDrawPortraits(program, chosen);
    AddDrawGoods(program, chosen);
    AddShow(program, chosen);
    AddSound(program, chosen);
    AddCommand(program, chosen, "check-content", "Reads every file of the content and lists what is wrong",
               CheckContent);
    AddCommand(program, chosen, "build-arenas", "Writes the files that follow from the arenas' plans", WriteArenas);
    // After the subcommands, which would inherit it.
    program.footer("The player's data lie in ~/.local/share/corvane, or in the folder that CORVANE_DATA names.");
    try {
        program.parse(argc, argv);
    } catch (const CLI::ParseError& error) {
        // program.exit prints the help or the fault now, so the function returned has nothing left
        // to do but answer the code: 0 for help, 2 for any wrong argument.
        return [code = program.exit(error) == 0 ? 0 : 2] { return code; };
    }
    // The parser ends with this function, but the options live on in the shared pointers that the
    // chosen function holds.
    return chosen;
}
