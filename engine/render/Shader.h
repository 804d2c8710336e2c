#pragma once
#include <array>
#include <string>
#include <vector>

#include "base/Maths.h"

namespace engine {

// A kind of surface: a program and the properties of its materials. Only this folder uses it.
struct Shader {
  // Solid objects hide each other. All other layers are drawn after them, in the order that Painter.cpp defines. Ground
  // is not part of the picture: its objects are only drawn into the texture of the class Ground.
  enum class Layer { Solid, Sky, Fire, Ball, Flat, Fading, Cutout, Ground };

  struct Property {
    const char* name;
    int place;  // index in Values; a colour takes four
    bool isColor;
  };

  // All properties of a material, as they are sent to the graphics card for each object.
  using Values = std::array<float, 16>;

  const char* name;
  const char* vertexFile;
  const char* fragmentFile;
  Layer layer;
  std::vector<Property> properties;
  // The shader bends pieces of rings to their length. Similar pieces then share the mesh of the longest one.
  bool bendsArcs = false;
  bool hidesSky = false;  // covers the whole background

  const Property* Find(const std::string& property) const;  // null if there is no such property
  static const Shader& Named(const std::string& name);
  static const std::vector<Shader>& All();
};

base::Color ReadColor(const Shader::Values& values, const Shader::Property& property);
void Write(Shader::Values& values, const Shader::Property& property, base::Color color);  // a number takes only the red

}  // namespace engine
