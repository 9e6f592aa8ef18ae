/*
 * Runs the backend as a process of its own. The arguments fill an Options, Serve completes it from
 * the data folder and the environment, and a NetworkServer is then polled on the main thread until
 * a signal sets s_stop. The exit code is 0 after help or a normal stop, 2 for wrong arguments and
 * 1 for any other std::exception.
 */
#include <CLI/CLI.hpp>
#include <csignal>
#include <cstdio>

#include "engine/base/log.h"
#include "engine/device/data_folder.h"
#include "engine/device/standard_streams.h"
#include "engine/text/one_line.h"
#include "server/network/network_server.h"

namespace {

constexpr std::chrono::milliseconds c_longestWait{10};

// The handler writes it and the loop reads it, so it needs a type that a signal cannot catch half
// written, and a fresh read each time round.
volatile std::sig_atomic_t s_stop = 0;

struct Options {
    server::HostSettings host = server::HostSettings::Default();
    server::NetworkSettings network;
    std::vector<std::filesystem::path> bundleFolders;
};

// The options are bound to these fields by reference, so the Options must outlive the parse.
void Declare(CLI::App& program, Options& options) {
    server::Settings& rules = options.host.server;
    server::NetworkSettings& network = options.network;
    program.add_option("--database", rules.database, "Default: corvane-server.db in the data folder")
        ->type_name("FILE");
    program.add_option("--port", network.port, "TCP and UDP; 0 takes any free one")->capture_default_str();
    program.add_option("--listen", network.address, "Any but loopback needs --certificate")->capture_default_str();
    CLI::Option* const certificate =
        program.add_option("--certificate", network.certificate, "Turns TLS on; PEM")->check(CLI::ExistingFile);
    program.add_option("--key", network.privateKey, "The certificate's private key; PEM")
        ->check(CLI::ExistingFile)
        ->needs(certificate);
    // With the needs above, either of the two without the other is a parse error. The name is
    // looked up at once, so --key has to be declared before this line.
    certificate->needs("--key");
    program.add_option("--content", rules.contentFolder, "Holds the rules' data")->check(CLI::ExistingDirectory);
    program.add_option("--files", options.host.fileFolders, "Served in place of server/files")
        ->check(CLI::ExistingDirectory);
    program.add_option("--bundles", options.bundleFolders, "Served as well")->check(CLI::ExistingDirectory);
    program.add_option("--password-cost", rules.passwordCost, "scrypt's N is 2 to this power")
        ->check(CLI::Range(1, 20))
        ->capture_default_str();
    program.add_flag("--development", rules.development, "Lets every client award itself XP and rank points");
    program.add_flag_callback(
        "--skip-training", [&rules] { rules.teachesNewPlayers = false; },
        "New players know everything, and have more cards");
    program.footer("With CORVANE_API_KEY or CORVANE_API_SECRET set, only clients that have the same get in.");
}

int Serve(Options options) {
    server::Settings& rules = options.host.server;
    if (rules.database.empty()) {
        engine::DataFolder::Open();
        rules.database = engine::DataFolder::Path() / "corvane-server.db";
    }
    if (const char* key = std::getenv("CORVANE_API_KEY")) rules.apiKey = key;
    if (const char* secret = std::getenv("CORVANE_API_SECRET")) rules.apiSecret = secret;
    rules.hashPasswordsOnThread = true;
    rules.tellsItsWork = rules.development;
    rules.log = [](std::string_view line) { engine::Log(engine::LogLevel::Info, line); };
    // Appended after the parse, so the bundles join whichever folders are set by then, the default
    // ones or those of --files.
    std::ranges::copy(options.bundleFolders, std::back_inserter(options.host.fileFolders));

    server::NetworkServer server(options.host, options.network);
    for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { s_stop = 1; });
    std::printf("listening on %s\n", server.Address().c_str());
    // Output to a pipe or file is held in a buffer, where the line would stay while the server
    // runs.
    std::fflush(stdout);
    while (!s_stop) server.Poll(c_longestWait);
    return 0;
}

}  // namespace

int main(int argc, char** argv) {
    engine::OpenClosedStreams();
    CLI::App program("Corvane's backend: accounts, progress, matchmaking and the relay.", "corvane-server");
    try {
        // Made inside the try, so that a failure in the default settings is reported too.
        Options options;
        Declare(program, options);
        program.parse(argc, argv);
        return Serve(std::move(options));
    } catch (const CLI::ParseError& error) {
        // Prints the help or the fault; CLI11's various error codes all become 2.
        return program.exit(error) == 0 ? 0 : 2;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "corvane-server: %s\n", engine::OneMessage(error.what()).c_str());
        return 1;
    }
}
