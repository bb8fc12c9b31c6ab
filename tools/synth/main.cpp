// Makes the clips below data/sounds from the recipes there.
//   synth Ui/Click Music/    those whose names begin like this; "" for all. It tells how much of each a laptop swallows
//   synth --check            reads the recipes, and tells of each clip that has no file
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <memory>
#include <numeric>
#include <ogg/ogg.h>
#include <sndfile.h>
#include <stdexcept>

#include "foundation/text/unicode.h"
#include "foundation/whole_file.h"
#include "render.h"

namespace Vantrell::Synth {

namespace {

namespace fs = std::filesystem;
// The path is relative and nothing here changes the folder, so the program must be started in the
// one that holds data.
const fs::path sounds = "data/sounds";

std::vector<Clip> ReadAllRecipes() {
    const fs::path voices = sounds / "recipes/voices.txt";
    std::vector<Clip> all;
    for (const fs::directory_entry& file : fs::directory_iterator(sounds / "recipes")) {
        try {
            // Each file is read together with the shared voices, and a file that can't be read
            // counts as empty text.
            std::ranges::move(ReadRecipes(ReadWholeFile(voices).value_or(""), ReadWholeFile(file).value_or("")),
                              std::back_inserter(all));
        } catch (const std::exception& mistake) {
            // The name of the file is put in front, as the same kind of mistake could be in any of
            // them.
            throw std::runtime_error(file.path().string() + ": " + mistake.what());
        }
    }
    return all;
}

// Ui/Click becomes data/sounds/ui/click.ogg, so two names that differ only in capitals would share
// a file.
fs::path PathOf(const Clip& clip) { return sounds / (ToLowerAscii(clip.Name) + ".ogg"); }

// The encoder gives the stream a number by chance. Without it, the same recipe always makes the same file.
void RemoveStreamNumber(const fs::path& path) {
    std::string file = ReadWholeFile(path).value();
    // Goes from page to page. The header has 27 bytes and a table whose length is in byte 26; the
    // sum of the table is the length of the body. With the entries 255 and 10, the header has 29
    // bytes, the body 265, and the next page begins 294 further on.
    for (size_t start = 0; start < file.size();) {
        auto* header = reinterpret_cast<unsigned char*>(&file[start]);
        const long headerLength = 27 + header[26];
        ogg_page page{header, headerLength, header + headerLength, 0};
        // The 0l makes the sum a long; a start value of a byte's type would overflow.
        page.body_len = std::accumulate(header + 27, header + headerLength, 0l);
        std::fill_n(header + 14, 4, 0);
        // The checksum covers the header and the body, so it has to wait until the number is
        // zeroed and body_len is set.
        ogg_page_checksum_set(&page);
        start += headerLength + page.body_len;
    }
    std::ofstream(path, std::ios::binary) << file;
}

void Encode(const Clip& clip, const std::vector<float>& samples) {
    fs::create_directories(PathOf(clip).parent_path());
    SF_INFO info{.samplerate = SamplesPerSecond, .channels = clip.Channels, .format = SF_FORMAT_OGG | SF_FORMAT_VORBIS};
    // The file is closed on leaving this function, also after an exception. Only then is it
    // complete, so RemoveStreamNumber has to wait until Encode has returned.
    const std::unique_ptr<SNDFILE, int (*)(SNDFILE*)> file(sf_open(PathOf(clip).c_str(), SFM_WRITE, &info), sf_close);
    if (!file) throw std::runtime_error(PathOf(clip).string() + ": " + sf_strerror(nullptr));
    double quality = 0.4;
    // The quality has to be set before the first samples are written.
    sf_command(file.get(), SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);
    // The encoder keeps what it is given on the stack.
    constexpr size_t piece = 4096;
    // 10000 samples go out as 4096, 4096 and 1808. A piece must hold whole frames, which 4096 does
    // for one channel and for two.
    for (size_t first = 0; first < samples.size(); first += piece) {
        const auto count = static_cast<sf_count_t>(std::min(piece, samples.size() - first));
        if (sf_write_float(file.get(), &samples[first], count) != count)
            throw std::runtime_error(PathOf(clip).string() + ": " + sf_strerror(file.get()));
    }
}

int Run(const std::vector<std::string>& arguments) {
    if (arguments.empty()) throw std::runtime_error("Usage: synth NAME... | synth --check");
    const bool onlyChecks = arguments[0] == "--check";
    // A check makes no clips, so it mustn't end with the complaint that no name fits.
    bool found = onlyChecks;
    // All recipes are read before the first clip is made, so a mistake in any of them stops the
    // run with no file changed. Names are compared with their capitals, though the files have
    // none.
    for (const Clip& clip : ReadAllRecipes()) {
        if (onlyChecks) {
            if (!fs::exists(PathOf(clip))) throw std::runtime_error(clip.Name + " has a recipe but no file");
        } else if (std::ranges::any_of(arguments,
                                       [&](const std::string& name) { return clip.Name.starts_with(name); })) {
            const Sound sound = Render(clip);
            Encode(clip, sound.Samples);
            RemoveStreamNumber(PathOf(clip));
            std::cout << PathOf(clip).string() << ": small speakers lose " << std::lround(sound.LostOnSmallSpeakers)
                      << " dB\n";
            found = true;
        }
    }
    if (!found) throw std::runtime_error("No recipe below data/sounds/recipes has a name that begins like this");
    return 0;
}

}  // namespace

}  // namespace Vantrell::Synth

int main(int count, char** arguments) {
    try {
        // Without arguments the list is empty, and Run answers with the usage as an exception,
        // which ends below with exit code 1.
        return Vantrell::Synth::Run({arguments + 1, arguments + count});
    } catch (const std::exception& failure) {
        std::cerr << failure.what() << '\n';
        return 1;
    }
}
