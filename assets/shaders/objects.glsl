// The vertices of a mesh, and the objects for which it is drawn.
layout(location = 0) in vec3 vertexPosition;
layout(location = 1) in vec3 vertexNormal;
layout(location = 2) in vec2 vertexUv;
layout(location = 3) in vec4 vertexColor;
// For each object: its axes and origin, and the properties of its material.
layout(location = 4) in vec3 axisX;
layout(location = 5) in vec3 axisY;
layout(location = 6) in vec3 axisZ;
layout(location = 7) in vec3 origin;
layout(location = 8) in vec4 firstColor;
layout(location = 9) in vec4 secondColor;
layout(location = 10) in vec4 thirdColor;
layout(location = 11) in vec4 numbers;
