// Unlit: every corner brings its colour. Compiled twice, with VERTEX for the first stage.
precision highp float;

#ifdef VERTEX
uniform mat4 uViewProjection;
layout(location = 0) in vec3 aPosition;
layout(location = 1) in vec4 aColour;
out vec4 vColour;
void main() {
    vColour = aColour;
    gl_Position = uViewProjection * vec4(aPosition, 1.0);
}
#else
in vec4 vColour;
out vec4 oColour;
void main() { oColour = vColour; }
#endif
