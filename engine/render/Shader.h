#pragma once
#include <array>
#include <string>
#include <vector>

#include "base/Maths.h"

namespace engine {

// A kind of surface: its program and the properties that materials with it have. Only this folder uses it.
struct Shader {
  // What is drawn first. Solid things hide each other; all others are laid over what is there.
  enum class Layer { Solid, Sky, Fire, Ball, Flat, Fading, Cutout, Ground };  // Ground: never seen itself, see Ground.h

  struct Property {
    const char* name;
    int place;  // in Values; a colour takes four
    bool isColor;
  };

  // All properties of a material, as they go to the graphics card with each object.
  using Values = std::array<float, 16>;

  const char* name;
  const char* vertexFile;
  const char* fragmentFile;
  Layer layer;
  std::vector<Property> properties;
  bool bendsArcs = false;  // draws pieces of rings with the mesh of longer ones
  bool hidesSky = false;   // lies behind everything, from edge to edge

  const Property* Find(const std::string& property) const;  // null when it has none of that name
  static const Shader& Named(const std::string& name);
  static const std::vector<Shader>& All();
};

base::Color ReadColor(const Shader::Values& values, const Shader::Property& property);
void Write(Shader::Values& values, const Shader::Property& property, base::Color color);  // a number: only its red

}  // namespace engine
