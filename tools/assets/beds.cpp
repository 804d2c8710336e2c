// beds OUTDIR: makes the two ambient sounds, surf and wind, as WAV files that loop without a gap.
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <string>
#include <vector>

namespace {
constexpr double rate = 44100, pi2 = 6.283185307179586;
std::vector<double> left, right;
std::uint32_t seed = 1;

double Random() {  // -1 to 1
  seed = seed * 1664525u + 1013904223u;
  return (seed >> 8) / 8388608.0 - 1;
}
double Random(double least, double most) { return least + (most - least) * (Random() + 1) / 2; }

void Put(std::size_t at, double value, double side) {
  if (at >= left.size()) {
    left.resize(at + 1);
    right.resize(at + 1);
  }
  left[at] += value * (1 - std::max(0.0, side));
  right[at] += value * (1 + std::min(0.0, side));
}

struct Air {
  double start, seconds, from, to;  // the band glides between these frequencies, in Hz
  double narrow, loud;
  double attack = 0.45;  // as a share of the duration
  double side = 0, toSide = 0;
};

// Noise through a gliding band-pass filter, applied twice.
void Blow(const Air& air) {
  double low1 = 0, band1 = 0, low2 = 0, band2 = 0;
  const std::size_t count = std::size_t(air.seconds * rate), first = std::size_t(air.start * rate);
  for (std::size_t i = 0; i < count; ++i) {
    const double way = double(i) / count;
    const double pitch = air.from * std::pow(air.to / air.from, way) / rate;
    const double f = 2 * std::sin(pi2 / 2 * std::min(0.125, pitch));
    low1 += f * band1;
    band1 += f * (Random() - low1 - band1 / air.narrow);
    low2 += f * band2;
    band2 += f * (band1 / air.narrow - low2 - band2 / air.narrow);
    const double swell =
        way < air.attack ? std::pow(way / air.attack, 2) : std::pow(1 - (way - air.attack) / (1 - air.attack), 2.2);
    Put(first + i, 1.6 * air.loud * swell * band2 / std::sqrt(air.narrow), air.side + (air.toSide - air.side) * way);
  }
}

// Makes the loudest 50 ms as loud as `loudness`, in dB. The end of a sound that is longer than the loop continues at
// the loop's beginning.
void Save(const std::string& file, double loudness, double seconds) {
  const std::size_t loop = std::size_t(seconds * rate), window = 2205;
  for (std::size_t i = loop; i < left.size(); ++i) {
    left[i % loop] += left[i];
    right[i % loop] += right[i];
  }
  left.resize(loop);
  right.resize(loop);
  double energy = 0, most = 1e-9;
  std::vector<double> power(loop);
  for (std::size_t i = 0; i < loop; ++i) {
    power[i] = (left[i] * left[i] + right[i] * right[i]) / 2;
    energy += power[i] - (i >= window ? power[i - window] : 0);
    most = std::max(most, energy / window);
  }
  const double gain = std::pow(10, loudness / 20) / std::sqrt(most);
  std::vector<std::int16_t> samples;
  for (std::size_t i = 0; i < loop; ++i) {
    for (const double value : {left[i] * gain, right[i] * gain}) samples.push_back(std::int16_t(value * 32767));
  }
  const std::uint32_t bytes = std::uint32_t(samples.size() * 2);
  const std::uint32_t head[] = {0x46464952, 36 + bytes, 0x45564157,   0x20746d66, 16,   1u | 2u << 16,
                                44100,      44100 * 4,  4 | 16 << 16, 0x61746164, bytes};
  if (FILE* out = std::fopen(file.c_str(), "wb")) {
    std::fwrite(head, 4, std::size(head), out);
    std::fwrite(samples.data(), 2, samples.size(), out);
    std::fclose(out);
  } else {
    std::perror(file.c_str());
  }
  left.clear();
  right.clear();
}

void Surf() {
  for (int i = 0; i < 13; ++i) {  // wind
    const double to = Random(-0.5, 0.5), from = Random(-0.5, 0.5);
    Blow({2.0 * i, 7, 260 + 60 * std::sin(i * 1.7), 230 + 50 * std::cos(i * 2.3), 0.9, 0.35, 0.45, from, to});
  }
  for (const double start : {0.0, 6.1, 13.2, 19.4}) {  // a wave comes, breaks and runs out over the sand
    const double side = Random(-0.5, 0.5);
    Blow({start, 6.5, 300, 750, 0.7, 0.8, 0.45, side, -side});
    Blow({start + 2.6, 5.5, 1500, 700, 0.6, 0.42, 0.16, -side, side});
    Blow({start + 3.1, 5, 3800, 2400, 0.7, 0.12, 0.2, side, 0});
  }
}

void WindInTheTower() {
  for (int i = 0; i < 11; ++i) {
    const double to = Random(-0.6, 0.6), from = Random(-0.6, 0.6);
    Blow({2.0 * i, 7.5, 330 + 120 * std::sin(i * 2.1), 300 + 110 * std::cos(i * 1.3), 1.3, 0.5, 0.45, from, to});
  }
  for (const double start : {1.0, 7.7, 15.3}) Blow({start, 8, 700, 1100, 2.2, 0.22, 0.45, -0.5, 0.5});
}
}  // namespace

int main(int, char** arguments) {
  const std::string out = arguments[1] ? arguments[1] : ".";
  seed = 77;
  Surf();
  Save(out + "/bed_map.wav", -20, 26);
  seed = 99;
  WindInTheTower();
  Save(out + "/bed_tower.wav", -20, 22);
}
