#include "app/SoundRecorder.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <filesystem>
#include <numeric>
#include <stdexcept>
#include <utility>

#include "engine/platform/SoundDevice.h"
#include "engine/platform/States.h"

namespace app {
using engine::SoundDevice;
using engine::States;

static int Decibels(double amplitude) {
  return static_cast<int>(std::round(20 * std::log10(std::max(amplitude, 1e-5))));
}

SoundRecorder::SoundRecorder() {
  States::Add("peak", [this] { return Decibels(peak_); });
  States::Add("loudness", [this] {
    wasAsked_ = true;
    return Decibels(std::sqrt(loudest_ / static_cast<double>(latest_.size())));
  });
}

// Call after each frame, since the game may be killed.
static void WriteHeader(std::ofstream& file, std::uint32_t bytes) {
  constexpr std::uint16_t channels = 2, sampleBytes = 2;
  struct {
    char riff[4] = {'R', 'I', 'F', 'F'};
    std::uint32_t rest;
    char wave[8] = {'W', 'A', 'V', 'E', 'f', 'm', 't', ' '};
    std::uint32_t formatBytes = 16;
    std::uint16_t format = 1, channelCount = channels;
    std::uint32_t rate = SoundDevice::Rate, bytesPerSecond = SoundDevice::Rate * channels * sampleBytes;
    std::uint16_t frameBytes = channels * sampleBytes, bits = 8 * sampleBytes;
    char data[4] = {'d', 'a', 't', 'a'};
    std::uint32_t dataBytes;
  } header;
  static_assert(sizeof header == 44);
  header.rest = bytes + sizeof header - 8;
  header.dataBytes = bytes;
  file.seekp(0);
  file.write(reinterpret_cast<const char*>(&header), sizeof header);
  file.seekp(0, std::ios::end);
}

void SoundRecorder::Begin(const std::string& path) {
  End();
  const std::filesystem::path folder = std::filesystem::path(path).parent_path();
  if (!folder.empty()) std::filesystem::create_directories(folder);
  file_.open(path, std::ios::binary);
  if (!file_) throw std::runtime_error("cannot write " + path);
  written_ = 0;
  WriteHeader(file_, 0);
}

void SoundRecorder::End() {
  if (file_.is_open()) file_.close();
}

void SoundRecorder::Hear(const std::vector<float>& samples) {
  double power = 0;
  for (const float sample : samples) {
    power += sample * sample;
    peak_ = std::max(peak_, std::abs(sample));
  }
  latest_[next_++ % latest_.size()] = power / static_cast<double>(std::max<std::size_t>(samples.size(), 1));
  if (std::exchange(wasAsked_, false)) loudest_ = 0;
  loudest_ = std::max(loudest_, std::accumulate(latest_.begin(), latest_.end(), 0.0));
  if (!file_.is_open()) return;
  std::vector<std::int16_t> whole(samples.size());
  std::ranges::transform(samples, whole.begin(), [](float sample) {
    return static_cast<std::int16_t>(std::round(std::clamp(sample, -1.0f, 1.0f) * 32767));
  });
  const std::size_t bytes = whole.size() * sizeof whole[0];
  file_.write(reinterpret_cast<const char*>(whole.data()), static_cast<std::streamsize>(bytes));
  written_ += static_cast<std::uint32_t>(bytes);
  WriteHeader(file_, written_);
}

}  // namespace app
