// Makes every sound of the game from its recipe: soundmaker RECIPES FOLDER
// Effects become WAV files, loops Ogg files; sounds.txt lists them all with their lengths.
#include <sndfile.h>

#include <cstdio>
#include <fstream>
#include <iostream>
#include <stdexcept>

#include "../ForAll.h"
#include "Synth.h"

namespace quillon {
namespace {

/// Writes one sound and gives its length in seconds.
double Make(const Sound& sound, const std::filesystem::path& folder) {
  Stereo stereo = Render(sound);
  bool loops = sound.LoopSeconds > 0;
  std::size_t length = stereo[0].size();

  SF_INFO format{};
  format.samplerate = SampleRate;
  format.channels = loops ? 2 : 1;
  format.format = loops ? SF_FORMAT_OGG | SF_FORMAT_VORBIS : SF_FORMAT_WAV | SF_FORMAT_PCM_16;
  std::string path = (folder / (sound.Name + (loops ? ".ogg" : ".wav"))).string();
  SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &format);
  if (!file) throw std::runtime_error(path + ": " + sf_strerror(nullptr));
  double quality = 0.4;
  sf_command(file, SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);

  std::vector<float> samples;
  for (std::size_t i = 0; i < length; ++i) {
    if (loops)
      samples.insert(samples.end(), {stereo[0][i], stereo[1][i]});
    else
      samples.push_back((stereo[0][i] + stereo[1][i]) / 2);
  }
  // The Ogg encoder keeps what it is handed at once on its stack, so it gets small pieces.
  constexpr std::size_t Piece = 4096;
  bool written = true;
  for (std::size_t at = 0; at < samples.size(); at += Piece) {
    auto count = sf_count_t(std::min(Piece, samples.size() - at));
    written = written && sf_write_float(file, &samples[at], count) == count;
  }
  if (sf_close(file) != 0 || !written) throw std::runtime_error(path + ": cannot be written");
  return double(length) / SampleRate;
}

void MakeAll(const std::filesystem::path& recipes, const std::filesystem::path& folder) {
  std::vector<Sound> sounds = ReadRecipes(recipes);
  std::vector<double> lengths(sounds.size());
  std::filesystem::create_directories(folder);

  ForAll(sounds.size(), [&](std::size_t i) {
    // Loops stand last in the file and take longest, so they go first.
    const std::size_t place = sounds.size() - 1 - i;
    lengths[place] = Make(sounds[place], folder);
  });

  std::ofstream list(folder / "sounds.txt");
  for (std::size_t i = 0; i < sounds.size(); ++i)
    list << sounds[i].Name << (sounds[i].LoopSeconds > 0 ? ".ogg " : ".wav ") << lengths[i] << '\n';
  if (!list.flush()) throw std::runtime_error((folder / "sounds.txt").string() + ": cannot be written");
}

}  // namespace
}  // namespace quillon

int main(int count, char** arguments) {
  if (count != 3) {
    std::cerr << "usage: soundmaker RECIPES FOLDER\n";
    return 2;
  }
  try {
    quillon::MakeAll(arguments[1], arguments[2]);
  } catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
  }
}
