// A fragment program of somebody's own, used through Canvas::useEffect. Its source is the body of
//
//     vec4 paint(sampler2D picture, vec2 uv, vec4 colour, sampler2D second, vec4 values)
//
// in the shading language of OpenGL ES 3. Colours are multiplied by their alpha; `second` repeats beyond its
// edges. A shader is a constant: it lives as long as the program does.
#pragma once

#include <string>

class Shader
{
public:
    explicit Shader(std::string body) : body_(std::move(body)) {}
    [[nodiscard]] const std::string& body() const { return body_; }

private:
    std::string body_;
};
