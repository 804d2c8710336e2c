#include "engine/render/Material.h"

#include "base/Log.h"

namespace engine {

Material::Material(std::string name, const Shader& shader, const Shader::Values& values)
    : name_(std::move(name)), shader_(&shader), values_(values) {}
Material& Material::Copy(std::string name) const { return *new Material(std::move(name), *shader_, values_); }

bool Material::Has(const std::string& property) const { return shader_->Find(property) != nullptr; }

base::Color Material::Color(const std::string& property) const {
  const Shader::Property* const known = shader_->Find(property);
  return known ? ReadColor(values_, *known) : base::Color::White;
}
void Material::SetColor(const std::string& property, base::Color color) {
  if (const Shader::Property* const known = shader_->Find(property)) Write(values_, *known, color);
}
float Material::Number(const std::string& property) const {
  const Shader::Property* const known = shader_->Find(property);
  return known ? ReadColor(values_, *known).r : 0;
}
void Material::SetNumber(const std::string& property, float number) {
  const Shader::Property* const known = shader_->Find(property);
  if (known && !known->isColor) Write(values_, *known, {number, 0, 0, 0});
}

std::string Material::ShaderName() const { return shader_->name; }

void Material::TakeShader(const Material& other) {
  Shader::Values values = other.values_;
  for (const Shader::Property& property : other.shader_->properties) {
    if (Has(property.name)) Write(values, property, Color(property.name));
  }
  shader_ = other.shader_;
  values_ = values;
}

void Material::TakeLook(const Material& other) {
  shader_ = other.shader_;
  values_ = other.values_;
}

base::Color InShade(base::Color lit, base::Color shade) {
  const float red = shade.r * shade.r, green = shade.g * shade.g, blue = shade.b * shade.b;
  const float grey = red * 0.3f + green * 0.5f + blue * 0.2f;
  const auto darken = [&](float color, float part) { return color * std::sqrt(base::Mix(part, grey, 0.4f)); };
  return {darken(lit.r, red), darken(lit.g, green), darken(lit.b, blue), lit.a};
}

}  // namespace engine
