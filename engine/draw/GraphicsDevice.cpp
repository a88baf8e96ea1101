#include "engine/draw/GraphicsDevice.h"

#include "engine/draw/Drawing.h"
#include "engine/draw/RenderSettings.h"
#include "engine/draw/ShaderGlobals.h"
#include "engine/frame/Clock.h"
#include "engine/log/Log.h"
#include "engine/object/BuiltIn.h"
#include "engine/picture/Picture.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GLES3/gl3.h>
#include <GLES2/gl2ext.h>

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <cstring>
#include <malloc.h>

namespace {

std::unique_ptr<GraphicsDevice> s_Device;
bool s_IsGone = false;  // there is none, or was one: names that objects have from it mean nothing to another

// Uniforms that every program may have and that no material sets.
enum Known { ObjectToWorld, WorldToView, ViewToClip, WorldToClip, EyePosition, NearFar, TimeNow, LightDirection, LightColor,
             AmbientColor, FogColor, FogRange, WorldToSlide, ClipArea, KnownCount };
constexpr const char* KnownNames[KnownCount] = {
    "_ObjectToWorld", "_WorldToView", "_ViewToClip", "_WorldToClip", "_EyePosition", "_NearFar", "_Time", "_LightDirection",
    "_LightColor", "_AmbientColor", "_FogColor", "_FogRange", "_WorldToSlide", "_ClipArea"};

constexpr int BonesBinding = 0;
constexpr std::size_t MaxBones = 256;
// Where textures are bound to be changed, out of the way of those being drawn with.
constexpr int WorkUnit = 15;

const int MainTexId = PropertyId("_MainTex");
const int DepthTextureId = PropertyId("_CameraDepthTexture");
const int StencilId = PropertyId("_Stencil"), StencilCompId = PropertyId("_StencilComp"), StencilOpId = PropertyId("_StencilOp"),
          StencilReadId = PropertyId("_StencilReadMask"), StencilWriteId = PropertyId("_StencilWriteMask");

constexpr GLenum CompareCodes[] = {GL_ALWAYS, GL_NEVER, GL_LESS, GL_EQUAL, GL_LEQUAL, GL_GREATER, GL_NOTEQUAL, GL_GEQUAL, GL_ALWAYS};
constexpr GLenum StencilCodes[] = {GL_KEEP, GL_ZERO, GL_REPLACE, GL_INCR, GL_DECR, GL_INVERT, GL_INCR_WRAP, GL_DECR_WRAP};

int Code(float value, int count) {
    return value >= 0 && value < static_cast<float>(count) ? static_cast<int>(value) : 0;
}

}  // namespace

// One program on the device, in one of its variants.
struct GraphicsDevice::Program {
    GLuint Name = 0;
    GLint Known[KnownCount];
    struct Property {
        int Id;
        GLenum Type;
        GLint Location;
        int Count;
        int Unit;
    };
    std::vector<Property> Properties;
    std::uint32_t SurroundingsStamp = 0;

    ~Program() {
        if (Name)
            glDeleteProgram(Name);
    }
};

// Where the device comes from: a window's, or one of our own without any.
struct GraphicsDevice::Platform {
    EGLDisplay Display = EGL_NO_DISPLAY;
    EGLContext Context = EGL_NO_CONTEXT;

    Platform() {
        if (Rendering::Window* window = Drawing::GetWindow())
            window->MakeCurrent();
        else
            MakeOffScreen();
        GLint major = 0;
        glGetIntegerv(GL_MAJOR_VERSION, &major);
        if (major < 3)
            throw GraphicsError("There is no OpenGL ES 3 to draw with.");
    }

    // Windows keep their rows from the top down and their colours the other way round. A picture that is kept in the same way
    // is shown by a plain copy, which costs a software device a tenth of turning it over.
    bool CanLayOutLikeWindow() {
        const auto* extensions = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS));
        return Drawing::GetWindow() && std::strstr(extensions, "GL_MESA_framebuffer_flip_y") &&
               std::strstr(extensions, "GL_EXT_texture_format_BGRA8888");
    }
    void LayOutLikeWindow() {
        static const auto setParameter =
            reinterpret_cast<PFNGLFRAMEBUFFERPARAMETERIMESAPROC>(eglGetProcAddress("glFramebufferParameteriMESA"));
        setParameter(GL_FRAMEBUFFER, GL_FRAMEBUFFER_FLIP_Y_MESA, 1);
    }

    void MakeOffScreen() {
        const auto getDisplay =
            reinterpret_cast<PFNEGLGETPLATFORMDISPLAYEXTPROC>(eglGetProcAddress("eglGetPlatformDisplayEXT"));
        if (getDisplay)
            Display = getDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
        if (Display == EGL_NO_DISPLAY || !eglInitialize(Display, nullptr, nullptr))
            throw GraphicsError("No graphics device can be opened without a display.");
        eglBindAPI(EGL_OPENGL_ES_API);
        const EGLint wanted[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_CONTEXT_MINOR_VERSION, 0, EGL_NONE};
        Context = eglCreateContext(Display, EGL_NO_CONFIG_KHR, EGL_NO_CONTEXT, wanted);
        if (Context == EGL_NO_CONTEXT || !eglMakeCurrent(Display, EGL_NO_SURFACE, EGL_NO_SURFACE, Context))
            throw GraphicsError("The graphics device gives no OpenGL ES 3 context.");
    }

    ~Platform() {
        if (Display == EGL_NO_DISPLAY)
            return;
        eglMakeCurrent(Display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
        if (Context != EGL_NO_CONTEXT)
            eglDestroyContext(Display, Context);
        eglTerminate(Display);
    }
};

GraphicsDevice& GraphicsDevice::Get() {
    if (!s_Device) {
        if (s_IsGone)
            throw GraphicsError("There is no graphics device.");
        s_IsGone = true;
        s_Device.reset(new GraphicsDevice);
        s_IsGone = false;
    }
    return *s_Device;
}

void GraphicsDevice::Close() {
    s_Device.reset();
    s_IsGone = true;
}

GraphicsDevice::GraphicsDevice() : m_Platform(std::make_unique<Platform>()) {
    // A software device takes and returns megabytes for each draw call. Giving them back to the system every time costs
    // more than drawing.
    mallopt(M_TRIM_THRESHOLD, 256 << 20);
    mallopt(M_TOP_PAD, 16 << 20);
    mallopt(M_MMAP_THRESHOLD, 64 << 20);
    // What shapes without these attributes have.
    glVertexAttrib4f(1, 1, 1, 1, 1);
    glVertexAttrib4f(2, 0, 0, 0, 0);
    glVertexAttrib4f(3, 0, 0, 0, 0);
    glVertexAttrib3f(4, 0, 0, -1);
    glVertexAttrib4f(5, 0, 0, 0, 0);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
    glGenBuffers(1, &m_BonesBuffer);
    glBindBufferBase(GL_UNIFORM_BUFFER, BonesBinding, m_BonesBuffer);
    m_Shapes.push_back(nullptr);  // number 0 means none
}

GraphicsDevice::~GraphicsDevice() = default;

// Programs

void GraphicsDevice::SetSurroundings(const Surroundings& surroundings) {
    m_Surroundings = surroundings;
    ++m_SurroundingsStamp;
}

namespace {

GLuint Compile(GLenum stage, const std::string& text, const std::string& name) {
    const GLuint shader = glCreateShader(stage);
    const char* source = text.c_str();
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    GLint good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (!good) {
        char log[2000] = "";
        glGetShaderInfoLog(shader, sizeof log, nullptr, log);
        Log::Error("Shader program \"" + name + "\" doesn't compile: " + log);
    }
    return shader;
}

}  // namespace

GraphicsDevice::Program* GraphicsDevice::ProgramFor(const ShaderSource& source, const ShaderPass& pass,
                                                    std::uint32_t keywords) {
    std::string key(pass.Program);
    key.append(" ").append(pass.Defines);
    for (std::size_t i = 0; i < source.Keywords.size(); ++i)
        if (keywords & 1u << i)
            key.append(" ").append(source.Keywords[i]);
    if (keywords & Skinned)
        key.append(" SKINNED");
    if (keywords & Clipped)
        key.append(" CLIPPED");
    if (keywords & Foggy)
        key.append(" FOGGY");
    if (keywords & Plain)
        key.append(" PLAIN");
    if (const auto found = m_Programs.find(key); found != m_Programs.end())
        return found->second.get();

    std::string defines;
    for (std::size_t at = key.find(' '); at != std::string::npos;) {
        const std::size_t next = key.find(' ', at + 1);
        std::string word = key.substr(at + 1, next == std::string::npos ? next : next - at - 1);
        if (!word.empty()) {
            std::ranges::replace(word, '=', ' ');
            defines += "#define " + word + "\n";
        }
        at = next;
    }
    const std::string text = defines + std::string(CommonText()) + std::string(ProgramText(pass.Program));
    const GLuint vertex = Compile(GL_VERTEX_SHADER, "#version 300 es\n#define VERTEX\n" + text, key);
    const GLuint fragment = Compile(GL_FRAGMENT_SHADER, "#version 300 es\n" + text, key);

    auto program = std::make_unique<Program>();
    program->Name = glCreateProgram();
    glAttachShader(program->Name, vertex);
    glAttachShader(program->Name, fragment);
    glLinkProgram(program->Name);
    glDeleteShader(vertex);
    glDeleteShader(fragment);
    GLint good = 0, count = 0;
    glGetProgramiv(program->Name, GL_LINK_STATUS, &good);
    if (!good) {
        char log[2000] = "";
        glGetProgramInfoLog(program->Name, sizeof log, nullptr, log);
        Log::Error("Shader program \"" + key + "\" can't be used: " + log);
        return (m_Programs[key] = nullptr).get();
    }

    glUseProgram(program->Name);
    m_Program = program.get();
    for (int i = 0; i < KnownCount; ++i)
        program->Known[i] = glGetUniformLocation(program->Name, KnownNames[i]);
    glGetProgramiv(program->Name, GL_ACTIVE_UNIFORMS, &count);
    int unit = 0;
    for (int i = 0; i < count; ++i) {
        char buffer[128];
        GLint size = 0;
        GLenum type = 0;
        glGetActiveUniform(program->Name, i, sizeof buffer, nullptr, &size, &type, buffer);
        std::string_view name = buffer;
        name = name.substr(0, name.find('['));
        const GLint location = glGetUniformLocation(program->Name, buffer);
        if (location < 0 || std::ranges::find(KnownNames, name) != std::end(KnownNames))
            continue;
        const bool isPicture = type == GL_SAMPLER_2D;
        if (isPicture)
            glUniform1i(location, unit);
        program->Properties.push_back({PropertyId(name), type, location, size, isPicture ? unit++ : -1});
    }
    if (const GLuint bones = glGetUniformBlockIndex(program->Name, "Bones"); bones != GL_INVALID_INDEX)
        glUniformBlockBinding(program->Name, bones, BonesBinding);
    return (m_Programs[key] = std::move(program)).get();
}

const GraphicsDevice::Variant& GraphicsDevice::VariantFor(const Shader& shader, const ShaderPass& pass,
                                                          std::uint32_t keywords) {
    const auto [found, isNew] = m_Variants.try_emplace({&pass, keywords});
    Variant& variant = found->second;
    if (isNew) {
        variant.Uses = ProgramFor(*shader.m_Source, pass, keywords);
        if (variant.Uses)
            for (const Program::Property& property : variant.Uses->Properties)
                variant.Own.push_back(shader.FindProperty(property.Id));
    }
    return variant;
}

bool GraphicsDevice::SetLook(const Look& look) {
    const Shader* shader = look.Instead ? look.Instead : look.DrawnWith->GetShader();
    if (!shader || !shader->m_Source || look.Pass >= shader->PassCount())
        return false;
    const ShaderSource& source = *shader->m_Source;
    const ShaderPass& pass = source.Passes[look.Pass];

    std::uint32_t keywords = (look.IsSkinned ? Skinned : 0) | (look.Clip ? Clipped : 0) |
                             (m_Surroundings.Fog.a > 0 ? Foggy : 0) | (pass.Program == "flat" && IsPlain(look) ? Plain : 0);
    for (std::size_t i = 0; i < source.Keywords.size(); ++i)
        if (look.DrawnWith->IsKeywordEnabled(source.Keywords[i]) || Shader::IsKeywordEnabled(source.Keywords[i]))
            keywords |= 1u << i;
    const Variant& variant = VariantFor(*shader, pass, keywords);
    Program* const program = variant.Uses;
    if (!program)
        return false;
    if (m_Program != program) {
        glUseProgram(program->Name);
        m_Program = program;
    }
    ApplyState(pass, look);
    ApplyProperties(variant, look);
    if (look.Clip)
        glUniform4f(program->Known[ClipArea], look.Clip->x, look.Clip->y, look.Clip->Right(), look.Clip->Top());
    return true;
}

// An area of one colour: to ask a white picture for each pixel would cost a software device a third of its time.
bool GraphicsDevice::IsPlain(const Look& look) {
    if (look.MainTexture)
        return look.MainTexture == Texture2D::White();
    for (const PropertyBlock* values : {look.Overrides, &look.DrawnWith->Properties(), &std::as_const(ShaderGlobals::Get().Values)})
        if (const PropertyBlock::Value* value = values ? values->Find(MainTexId) : nullptr) {
            const auto* texture = std::get_if<Use<Texture>>(value);
            return !texture || !*texture || texture->Get() == Texture2D::White();
        }
    return true;
}

void GraphicsDevice::ApplyProperties(const Variant& variant, const Look& look) {
    Program& program = *variant.Uses;
    if (program.SurroundingsStamp != m_SurroundingsStamp) {
        program.SurroundingsStamp = m_SurroundingsStamp;
        const Surroundings& s = m_Surroundings;
        const Matrix worldToClip = s.ViewToClip * s.WorldToView;
        glUniformMatrix4fv(program.Known[WorldToView], 1, GL_FALSE, s.WorldToView.m);
        glUniformMatrix4fv(program.Known[ViewToClip], 1, GL_FALSE, s.ViewToClip.m);
        glUniformMatrix4fv(program.Known[WorldToClip], 1, GL_FALSE, worldToClip.m);
        glUniformMatrix4fv(program.Known[WorldToSlide], 1, GL_FALSE, s.WorldToSlide.m);
        glUniform3f(program.Known[EyePosition], s.Eye.x, s.Eye.y, s.Eye.z);
        glUniform2f(program.Known[NearFar], s.Near, s.Far);
        glUniform1f(program.Known[TimeNow], Clock::Time());
        glUniform3f(program.Known[LightDirection], s.LightDirection.x, s.LightDirection.y, s.LightDirection.z);
        glUniform3f(program.Known[LightColor], s.LightColor.r, s.LightColor.g, s.LightColor.b);
        glUniform3f(program.Known[AmbientColor], s.Ambient.r, s.Ambient.g, s.Ambient.b);
        glUniform4f(program.Known[FogColor], s.Fog.r, s.Fog.g, s.Fog.b, s.Fog.a);
        glUniform4f(program.Known[FogRange], s.FogRange.x, s.FogRange.y, s.FogRange.z, s.FogRange.w);
    }

    const PropertyBlock& own = look.DrawnWith->Properties();
    const ShaderGlobals& globals = ShaderGlobals::Get();
    for (std::size_t i = 0; i < program.Properties.size(); ++i) {
        const Program::Property& property = program.Properties[i];
        const ShaderProperty* const known = variant.Own[i];
        const PropertyBlock::Value* value = look.Overrides ? look.Overrides->Find(property.Id) : nullptr;
        if (!value)
            value = own.Find(property.Id);
        if (!value)
            value = globals.Values.Find(property.Id);

        switch (property.Type) {
        case GL_SAMPLER_2D: {
            if (property.Id == DepthTextureId) {
                BindTexture(property.Unit, m_DepthPicture ? m_DepthPicture : NameOf(*Texture2D::White()));
                break;
            }
            Texture* texture = property.Id == MainTexId ? look.MainTexture : nullptr;
            if (!texture && value)
                if (const auto* use = std::get_if<Use<Texture>>(value))
                    texture = use->Get();
            if (!texture)
                texture = known && known->What == ShaderProperty::Black        ? Texture2D::Black()
                          : known && known->What == ShaderProperty::FlatNormal ? FlatNormal()
                                                                               : Texture2D::White();
            BindTexture(property.Unit, NameOf(*texture));
            break;
        }
        case GL_FLOAT: {
            if (property.Count > 1) {
                float numbers[64] = {};
                const int count = std::min(property.Count, 64);
                if (const auto found = globals.Arrays.find(property.Id); found != globals.Arrays.end())
                    std::copy_n(found->second.begin(), std::min<std::size_t>(count, found->second.size()), numbers);
                glUniform1fv(property.Location, count, numbers);
                break;
            }
            const float* number = value ? std::get_if<float>(value) : nullptr;
            glUniform1f(property.Location, number ? *number : known ? known->Default.x : 0);
            break;
        }
        case GL_FLOAT_VEC4: {
            const Vector4* vector = value ? std::get_if<Vector4>(value) : nullptr;
            const Vector4 v = vector ? *vector : known ? known->Default : Vector4{};
            glUniform4f(property.Location, v.x, v.y, v.z, v.w);
            break;
        }
        case GL_FLOAT_MAT4: {
            const Matrix* matrix = value ? std::get_if<Matrix>(value) : nullptr;
            glUniformMatrix4fv(property.Location, 1, GL_FALSE, (matrix ? *matrix : Matrix{}).m);
            break;
        }
        }
    }
}

void GraphicsDevice::ApplyState(const ShaderPass& asWritten, const Look& look) {
    ShaderPass pass = asWritten;
    if (look.CoversPicture) {
        pass.DepthTest = Compare::Always;
        pass.WritesDepth = false;
        pass.ShowsBack = true;
    }
    const auto changes = [](int& told, int wanted) {
        const bool differs = told != wanted;
        told = wanted;
        return differs;
    };
    if (changes(m_State.Blend, static_cast<int>(pass.Blend))) {
        if (pass.Blend == Blend::Off)
            glDisable(GL_BLEND);
        else
            glEnable(GL_BLEND);
        // Opacity adds up, so that what is drawn into a texture can be shown over something else later.
        switch (pass.Blend) {
        case Blend::Off: break;
        case Blend::Alpha: glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA); break;
        case Blend::Premultiplied: glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA); break;
        case Blend::Add: glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE); break;
        case Blend::Multiply: glBlendFuncSeparate(GL_DST_COLOR, GL_ZERO, GL_ZERO, GL_ONE); break;
        }
    }
    if (changes(m_State.Cull, !pass.ShowsBack))
        pass.ShowsBack ? glDisable(GL_CULL_FACE) : glEnable(GL_CULL_FACE);
    // Fronts are clockwise in our left-handed space.
    if (changes(m_State.Front, look.FlipsFaces != RenderSettings::InvertCulling))
        glFrontFace(m_State.Front ? GL_CCW : GL_CW);
    // Where nothing has written depth, everything passes. A software device draws panels several times as fast unasked.
    if (pass.DepthTest == Compare::LessEqual && !pass.WritesDepth && !m_Place.HasDepth)
        pass.DepthTest = Compare::Always;
    m_Place.HasDepth |= pass.WritesDepth;
    const bool isTested = pass.DepthTest != Compare::Always || pass.WritesDepth;
    if (changes(m_State.DepthTest, isTested ? static_cast<int>(pass.DepthTest) : -2)) {
        isTested ? glEnable(GL_DEPTH_TEST) : glDisable(GL_DEPTH_TEST);
        glDepthFunc(CompareCodes[static_cast<int>(pass.DepthTest)]);
    }
    if (changes(m_State.DepthWrite, pass.WritesDepth))
        glDepthMask(pass.WritesDepth);

    DrawLook::StencilUse stencil;
    if (look.Stencil) {
        stencil = *look.Stencil;
    } else if (pass.MarksStencil) {
        stencil = {.Reference = pass.MarksStencil, .Operation = 2};
    } else if (const PropertyBlock& own = look.DrawnWith->Properties(); !own.IsEmpty()) {
        const auto number = [&](int property, float otherwise) {
            const PropertyBlock::Value* value = own.Find(property);
            const float* found = value ? std::get_if<float>(value) : nullptr;
            return found ? *found : otherwise;
        };
        stencil.Reference = static_cast<std::uint8_t>(Code(number(StencilId, 0), 256));
        stencil.Compare = static_cast<std::uint8_t>(Code(number(StencilCompId, 8), 9));
        stencil.Operation = static_cast<std::uint8_t>(Code(number(StencilOpId, 0), 8));
        stencil.ReadMask = static_cast<std::uint8_t>(Code(number(StencilReadId, 255), 256));
        stencil.WriteMask = static_cast<std::uint8_t>(Code(number(StencilWriteId, 255), 256));
    }
    const std::int64_t packed = stencil.Reference | stencil.Compare << 8 | stencil.Operation << 16 |
                                std::int64_t(stencil.ReadMask) << 24 | std::int64_t(stencil.WriteMask) << 32;
    if (m_State.Stencil != packed) {
        m_State.Stencil = packed;
        if (stencil.Compare % 8 == 0 && stencil.Operation % 8 == 0) {
            glDisable(GL_STENCIL_TEST);
        } else {
            glEnable(GL_STENCIL_TEST);
            glStencilFunc(CompareCodes[stencil.Compare % 9], stencil.Reference, stencil.ReadMask);
            glStencilOp(GL_KEEP, GL_KEEP, StencilCodes[stencil.Operation % 8]);
            glStencilMask(stencil.WriteMask);
        }
    }
    if (changes(m_State.ColorWrite, stencil.DrawsColor)) {
        const GLboolean on = stencil.DrawsColor;
        glColorMask(on, on, on, on);
    }
}

// Shapes

GraphicsDevice::Shape& GraphicsDevice::NewShape(std::uint32_t& number) {
    if (!number) {
        if (m_FreeShapes.empty()) {
            number = static_cast<std::uint32_t>(m_Shapes.size());
            m_Shapes.emplace_back();
        } else {
            number = m_FreeShapes.back();
            m_FreeShapes.pop_back();
        }
        m_Shapes[number] = std::make_unique<Shape>();
    }
    return *m_Shapes[number];
}

void GraphicsDevice::ForgetShape(std::uint32_t& number) {
    if (number && s_Device) {
        s_Device->DeleteShape(*s_Device->m_Shapes[number]);
        s_Device->m_Shapes[number].reset();
        s_Device->m_FreeShapes.push_back(number);
    }
    number = 0;
}

void GraphicsDevice::DeleteShape(Shape& shape) {
    if (m_VertexArray == shape.VertexArray)
        m_VertexArray = 0;
    glDeleteVertexArrays(1, &shape.VertexArray);
    const GLuint buffers[] = {shape.Vertices, shape.Indices};
    glDeleteBuffers(2, buffers);
}

void GraphicsDevice::Bind(const Shape& shape) {
    if (m_VertexArray != shape.VertexArray) {
        glBindVertexArray(shape.VertexArray);
        m_VertexArray = shape.VertexArray;
    }
}

void GraphicsDevice::MakeBuffers(Shape& shape) {
    glGenVertexArrays(1, &shape.VertexArray);
    glGenBuffers(1, &shape.Vertices);
    glGenBuffers(1, &shape.Indices);
    Bind(shape);
    glBindBuffer(GL_ARRAY_BUFFER, shape.Vertices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, shape.Indices);
}

namespace {

void PointTo(GLuint attribute, int count, GLenum type, bool normalized, int stride, std::size_t offset) {
    glEnableVertexAttribArray(attribute);
    glVertexAttribPointer(attribute, count, type, normalized, stride, reinterpret_cast<const void*>(offset));
}

}  // namespace

void GraphicsDevice::LayOutVertices(Shape& shape) {
    MakeBuffers(shape);
    constexpr int stride = sizeof(Vertex);
    PointTo(0, 3, GL_FLOAT, false, stride, offsetof(Vertex, Position));
    PointTo(1, 4, GL_UNSIGNED_BYTE, true, stride, offsetof(Vertex, Color));
    PointTo(2, 4, GL_FLOAT, false, stride, offsetof(Vertex, Uv));
    PointTo(3, 4, GL_FLOAT, false, stride, offsetof(Vertex, Uv) + 2 * sizeof(Vector2));
    PointTo(4, 3, GL_FLOAT, false, stride, offsetof(Vertex, Normal));
    PointTo(5, 4, GL_FLOAT, false, stride, offsetof(Vertex, Tangent));
}

const GraphicsDevice::Shape& GraphicsDevice::ShapeOf(const Mesh& mesh) {
    const bool isNew = !mesh.m_DeviceNumber;
    Shape& shape = NewShape(mesh.m_DeviceNumber);
    if (!mesh.m_IsStale && !isNew)
        return shape;
    if (!isNew)
        DeleteShape(shape);
    shape = {};
    MakeBuffers(shape);
    mesh.m_IsStale = false;

    // Only what the mesh has, one vertex after the other.
    struct Attribute {
        GLuint Place;
        int Count;
        GLenum Type;
        const void* From;
        int Bytes;
        int Stride;
    };
    std::vector<Attribute> attributes;
    const auto add = [&](GLuint place, int count, GLenum type, const auto& values, int bytes) {
        if (!values.empty())
            attributes.push_back({place, count, type, values.data(), bytes, static_cast<int>(sizeof values[0])});
    };
    std::vector<Vector4> uvPairs;
    for (std::size_t i = 0; i < mesh.m_Vertices.size() && !mesh.m_Uv[0].empty(); ++i) {
        const Vector2 second = mesh.m_Uv[1].empty() ? Vector2{} : mesh.m_Uv[1][i];
        uvPairs.push_back({mesh.m_Uv[0][i].x, mesh.m_Uv[0][i].y, second.x, second.y});
    }
    add(0, 3, GL_FLOAT, mesh.m_Vertices, 12);
    add(1, 4, GL_UNSIGNED_BYTE, mesh.m_Colors, 4);
    add(2, 4, GL_FLOAT, uvPairs, 16);
    add(4, 3, GL_FLOAT, mesh.m_Normals, 12);
    add(5, 4, GL_FLOAT, mesh.m_Tangents, 16);
    if (!mesh.m_BoneWeights.empty()) {
        attributes.push_back({6, 4, GL_UNSIGNED_INT, &mesh.m_BoneWeights[0].Bone, 4, sizeof(BoneWeight)});
        attributes.push_back({7, 4, GL_FLOAT, &mesh.m_BoneWeights[0].Weight, 16, sizeof(BoneWeight)});
    }
    int stride = 0;
    for (const Attribute& attribute : attributes)
        stride += attribute.Bytes;
    std::vector<char> bytes(mesh.m_Vertices.size() * stride);
    int offset = 0;
    for (const Attribute& attribute : attributes) {
        for (std::size_t i = 0; i < mesh.m_Vertices.size(); ++i)
            std::memcpy(&bytes[i * stride + offset], static_cast<const char*>(attribute.From) + i * attribute.Stride,
                        attribute.Bytes);
        if (attribute.Place == 6) {
            glEnableVertexAttribArray(6);
            glVertexAttribIPointer(6, 4, GL_UNSIGNED_BYTE, stride, reinterpret_cast<const void*>(std::size_t(offset)));
        } else {
            PointTo(attribute.Place, attribute.Count, attribute.Type, attribute.Type != GL_FLOAT, stride, offset);
        }
        offset += attribute.Bytes;
    }
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(bytes.size()), bytes.data(), GL_STATIC_DRAW);

    shape.ShortIndices = mesh.m_Vertices.size() <= 0x10000;
    std::vector<std::uint32_t> all;
    for (const auto& part : mesh.m_Parts) {
        shape.PartStarts.push_back(static_cast<std::uint32_t>(all.size() * (shape.ShortIndices ? 2 : 4)));
        all.insert(all.end(), part.begin(), part.end());
    }
    if (shape.ShortIndices) {
        const std::vector<std::uint16_t> narrow(all.begin(), all.end());
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(narrow.size() * 2), narrow.data(), GL_STATIC_DRAW);
    } else {
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(all.size() * 4), all.data(), GL_STATIC_DRAW);
    }
    return shape;
}

const GraphicsDevice::Shape& GraphicsDevice::ShapeOf(DrawList& list) {
    const bool isNew = !list.m_DeviceNumber;
    Shape& shape = NewShape(list.m_DeviceNumber);
    if (isNew)
        LayOutVertices(shape);
    const std::size_t vertexBytes = list.m_Vertices.size() * sizeof(Vertex), indexBytes = list.m_Triangles.size() * 4;

    if (vertexBytes > shape.VertexBytes) {
        // Some room, since canvases grow element by element.
        shape.VertexBytes = vertexBytes + vertexBytes / 2;
        glBindBuffer(GL_ARRAY_BUFFER, shape.Vertices);
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(shape.VertexBytes), nullptr, GL_DYNAMIC_DRAW);
        list.m_StaleFrom = 0;
        list.m_StaleTo = static_cast<std::uint32_t>(list.m_Vertices.size());
    }
    if (list.m_StaleFrom < list.m_StaleTo) {
        glBindBuffer(GL_ARRAY_BUFFER, shape.Vertices);
        glBufferSubData(GL_ARRAY_BUFFER, static_cast<GLintptr>(list.m_StaleFrom * sizeof(Vertex)),
                        static_cast<GLsizeiptr>((list.m_StaleTo - list.m_StaleFrom) * sizeof(Vertex)),
                        &list.m_Vertices[list.m_StaleFrom]);
    }
    list.m_StaleFrom = list.m_StaleTo = 0;
    if (list.m_TrianglesAreStale) {
        list.m_TrianglesAreStale = false;
        Bind(shape);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indexBytes), list.m_Triangles.data(), GL_DYNAMIC_DRAW);
    }
    return shape;
}

const GraphicsDevice::Shape& GraphicsDevice::Stream(std::span<const Vertex> vertices, std::span<const std::uint32_t> indices) {
    if (!m_Stream.VertexArray)
        LayOutVertices(m_Stream);
    Bind(m_Stream);
    glBindBuffer(GL_ARRAY_BUFFER, m_Stream.Vertices);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(vertices.size_bytes()), vertices.data(), GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size_bytes()), indices.data(), GL_STREAM_DRAW);
    return m_Stream;
}

const GraphicsDevice::Shape& GraphicsDevice::PictureGrid() {
    constexpr int Size = GridSize;
    if (!m_Grid.VertexArray) {
        LayOutVertices(m_Grid);
        std::vector<Vertex> corners;
        std::vector<std::uint32_t> indices;
        for (std::uint32_t y = 0; y <= Size; ++y)
            for (std::uint32_t x = 0; x <= Size; ++x) {
                Vertex& corner = corners.emplace_back();
                corner.Position = {static_cast<float>(x) / Size, static_cast<float>(y) / Size};
                const std::uint32_t first = y * (Size + 1) + x, above = first + Size + 1;
                if (x < Size && y < Size)
                    indices.insert(indices.end(), {first, above, above + 1, above + 1, first + 1, first});
            }
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(corners.size() * sizeof(Vertex)), corners.data(), GL_STATIC_DRAW);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * 4), indices.data(), GL_STATIC_DRAW);
    }
    return m_Grid;
}

void GraphicsDevice::Draw(const Shape& shape, std::uint32_t startByte, std::uint32_t indexCount, const Matrix& objectToWorld,
                          std::span<const Matrix> bones) {
    if (!indexCount)
        return;
    Bind(shape);
    glUniformMatrix4fv(m_Program->Known[ObjectToWorld], 1, GL_FALSE, objectToWorld.m);
    if (!bones.empty()) {
        float rows[MaxBones * 12];
        const std::size_t count = std::min(bones.size(), MaxBones);
        for (std::size_t bone = 0; bone < count; ++bone)
            for (int row = 0; row < 3; ++row)
                for (int column = 0; column < 4; ++column)
                    rows[bone * 12 + row * 4 + column] = bones[bone](row, column);
        glBindBuffer(GL_UNIFORM_BUFFER, m_BonesBuffer);
        // The whole block, or programs would read beyond its end.
        glBufferData(GL_UNIFORM_BUFFER, sizeof rows, nullptr, GL_STREAM_DRAW);
        glBufferSubData(GL_UNIFORM_BUFFER, 0, static_cast<GLsizeiptr>(count * 48), rows);
    }
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(indexCount), shape.ShortIndices ? GL_UNSIGNED_SHORT : GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(std::size_t(startByte)));
    m_Place.Target->m_NeedsResolve = true;
    ++DrawCalls;
    Triangles += static_cast<int>(indexCount / 3);
}

void GraphicsDevice::DrawLines(std::span<const Vertex> ends) {
    Stream(ends, {});
    glUniformMatrix4fv(m_Program->Known[ObjectToWorld], 1, GL_FALSE, Matrix{}.m);
    glDrawArrays(GL_LINES, 0, static_cast<GLsizei>(ends.size()));
    m_Place.Target->m_NeedsResolve = true;
    ++DrawCalls;
}

// Pictures

void GraphicsDevice::BindTexture(int unit, std::uint32_t name) {
    if (m_BoundTextures[unit] == name && unit != WorkUnit)
        return;
    if (m_ActiveUnit != unit) {  // whoever works on a texture needs this even if it is still there from the last time
        glActiveTexture(GL_TEXTURE0 + unit);
        m_ActiveUnit = unit;
    }
    if (m_BoundTextures[unit] != name)
        glBindTexture(GL_TEXTURE_2D, name);
    m_BoundTextures[unit] = name;
}

Texture* GraphicsDevice::FlatNormal() {
    static BuiltIn<Texture2D> texture([] {
        auto* flat = new Texture2D(1, 1);
        flat->SetName("FlatNormal");
        flat->SetPixels({{128, 128, 255, 255}});
        return flat;
    });
    return texture.Get();
}

std::uint32_t GraphicsDevice::NameOf(Texture& texture) {
    bool hasMipMaps = false;
    if (auto* rendered = dynamic_cast<RenderTexture*>(&texture)) {
        if (rendered == m_Place.Target)
            return NameOf(*Texture2D::Black());  // nothing can be read and written at once
        // This comes in the middle of drawing to somewhere else.
        const Place before = m_Place;
        const bool isMade = Make(*rendered);
        if (isMade)
            Resolve(*rendered);
        if (before.Target && !m_Place.Target)
            GoTo(before);
        if (!isMade)
            return NameOf(*Texture2D::Black());
        hasMipMaps = rendered->m_MipMaps;
    } else {
        auto& picture = static_cast<Texture2D&>(texture);
        hasMipMaps = picture.m_Filter == TextureFilter::Trilinear;
        if (picture.m_StaleFrom < picture.m_StaleTo)
            Upload(picture);
    }
    if (texture.m_SamplingIsStale || (hasMipMaps && texture.m_MipLimit != RenderSettings::TextureMipLimit))
        ApplySampling(texture, hasMipMaps);
    return texture.m_DeviceName;
}

void GraphicsDevice::Upload(Texture2D& texture) {
    if (!texture.m_DeviceName)
        glGenTextures(1, &texture.m_DeviceName);
    BindTexture(WorkUnit, texture.m_DeviceName);
    const int from = texture.m_StaleFrom, to = texture.m_StaleTo;
    texture.m_StaleFrom = texture.m_StaleTo = 0;
    const int width = texture.m_Width, height = texture.m_Height;
    std::span<const Color32> pixels;
    std::vector<Color32> replacement;
    try {
        pixels = texture.Pixels();
    } catch (const std::exception& error) {
        Log::Error("\"" + texture.Name() + "\" is drawn white. " + error.what());
        replacement.resize(std::size_t(width) * height);
        pixels = replacement;
    }
    if (texture.m_DeviceWidth != width || texture.m_DeviceHeight != height) {
        texture.m_DeviceWidth = width;
        texture.m_DeviceHeight = height;
        texture.m_SamplingIsStale = true;
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    } else {
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, from, width, to - from, GL_RGBA, GL_UNSIGNED_BYTE,
                        pixels.data() + std::size_t(from) * width);
    }
    if (texture.m_Filter == TextureFilter::Trilinear)
        glGenerateMipmap(GL_TEXTURE_2D);
    if (!texture.m_File.empty())
        texture.m_Pixels = {};  // the file is smaller, and gives them again
}

void GraphicsDevice::ApplySampling(Texture& texture, bool hasMipMaps) {
    texture.m_SamplingIsStale = false;
    texture.m_MipLimit = RenderSettings::TextureMipLimit;
    BindTexture(WorkUnit, texture.m_DeviceName);
    const bool isSharp = texture.m_Filter == TextureFilter::Point;
    const GLint near = isSharp ? GL_NEAREST : GL_LINEAR;
    const GLint far = !hasMipMaps ? near : isSharp ? GL_NEAREST_MIPMAP_NEAREST : GL_LINEAR_MIPMAP_LINEAR;
    const GLint wrap = texture.m_Wrap == TextureWrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    if (hasMipMaps)
        glGenerateMipmap(GL_TEXTURE_2D);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, near);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, far);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_BASE_LEVEL, hasMipMaps ? std::clamp(RenderSettings::TextureMipLimit, 0, 4) : 0);
}

bool GraphicsDevice::Make(RenderTexture& texture) {
    if (texture.m_Framebuffer)
        return true;
    const int width = texture.m_Width, height = texture.m_Height;
    if (width < 1 || height < 1 || width > Picture::MaxSize || height > Picture::MaxSize) {
        if (!texture.m_HasFailed)
            Log::Error("Render texture \"" + texture.Name() + "\" can't be " + std::to_string(width) + " x " +
                       std::to_string(height) + " pixels.");
        texture.m_HasFailed = true;
        return false;
    }

    texture.m_IsForWindow = &texture == Drawing::ScreenPicture() && texture.m_Samples <= 1 && m_Platform->CanLayOutLikeWindow();
    glGenTextures(1, &texture.m_DeviceName);
    BindTexture(WorkUnit, texture.m_DeviceName);
    // The short formats are kept in 8 bits a channel too: what they would save here is not worth the loss of colour.
    const GLenum order = texture.m_IsForWindow ? GL_BGRA_EXT : GL_RGBA;
    glTexImage2D(GL_TEXTURE_2D, 0, static_cast<GLint>(order), width, height, 0, order, GL_UNSIGNED_BYTE, nullptr);
    texture.m_SamplingIsStale = true;
    // Cameras need depth even for a texture that asks for none, or what is behind would cover what is in front.
    GLint mostSamples = 0;
    glGetIntegerv(GL_MAX_SAMPLES, &mostSamples);
    const int samples = texture.m_Samples > 1 ? std::min(texture.m_Samples, mostSamples) : 0;
    glGenRenderbuffers(1, &texture.m_DepthName);
    glBindRenderbuffer(GL_RENDERBUFFER, texture.m_DepthName);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_DEPTH24_STENCIL8, width, height);

    glGenFramebuffers(1, &texture.m_Framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, texture.m_Framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture.m_DeviceName, 0);
    if (texture.m_IsForWindow)
        m_Platform->LayOutLikeWindow();
    if (samples) {
        glGenFramebuffers(1, &texture.m_SampledFramebuffer);
        glGenRenderbuffers(1, &texture.m_SampledColor);
        glBindRenderbuffer(GL_RENDERBUFFER, texture.m_SampledColor);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_RGBA8, width, height);
        glBindFramebuffer(GL_FRAMEBUFFER, texture.m_SampledFramebuffer);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, texture.m_SampledColor);
    }
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, texture.m_DepthName);
    const bool isGood = glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE && glGetError() != GL_OUT_OF_MEMORY;
    if (isGood) {
        texture.m_Created = true;
        m_Place = {};
        const Color nothing = Color::Clear;
        SetTarget(&texture);
        Clear(&nothing, true);
    } else {
        if (!texture.m_HasFailed)
            Log::Error("The graphics device has no room for render texture \"" + texture.Name() + "\".");
        Forget(texture);
        texture.m_HasFailed = true;
    }
    m_Place = {};
    return isGood;
}

void GraphicsDevice::Resolve(RenderTexture& texture) {
    if (!texture.m_NeedsResolve)
        return;
    texture.m_NeedsResolve = false;
    if (texture.m_SampledFramebuffer) {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, texture.m_SampledFramebuffer);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, texture.m_Framebuffer);
        glDisable(GL_SCISSOR_TEST);
        glBlitFramebuffer(0, 0, texture.m_Width, texture.m_Height, 0, 0, texture.m_Width, texture.m_Height,
                          GL_COLOR_BUFFER_BIT, GL_NEAREST);
        m_Place = {};
    }
    if (texture.m_MipMaps) {
        BindTexture(WorkUnit, texture.m_DeviceName);
        glGenerateMipmap(GL_TEXTURE_2D);
    }
}

void GraphicsDevice::Forget(Texture& texture) {
    if (texture.m_DeviceName && s_Device) {
        glDeleteTextures(1, &texture.m_DeviceName);
        std::ranges::replace(s_Device->m_BoundTextures, texture.m_DeviceName, 0u);
    }
    texture.m_DeviceName = 0;
}

void GraphicsDevice::Forget(RenderTexture& texture) {
    if (s_Device && texture.m_Framebuffer) {
        const GLuint framebuffers[] = {texture.m_Framebuffer, texture.m_SampledFramebuffer};
        const GLuint renderbuffers[] = {texture.m_DepthName, texture.m_SampledColor};
        glDeleteFramebuffers(2, framebuffers);
        glDeleteRenderbuffers(2, renderbuffers);
        if (s_Device->m_Place.Target == &texture)
            s_Device->m_Place = {};
    }
    texture.m_Framebuffer = texture.m_SampledFramebuffer = texture.m_DepthName = texture.m_SampledColor = 0;
    texture.m_NeedsResolve = false;
    texture.m_HasFailed = false;
    Forget(static_cast<Texture&>(texture));
}

// Targets

bool GraphicsDevice::SetTarget(RenderTexture* target) {
    if (!Make(*target))
        return false;
    if (m_Place.Target != target)
        GoTo({target, {0, 0, target->m_Width, target->m_Height}, {0, 0, target->m_Width, target->m_Height}});
    return true;
}

void GraphicsDevice::GoTo(const Place& place) {
    m_Place = place;
    const RenderTexture& target = *place.Target;
    glBindFramebuffer(GL_FRAMEBUFFER, target.m_SampledFramebuffer ? target.m_SampledFramebuffer : target.m_Framebuffer);
    glViewport(place.Viewport[0], place.Viewport[1], place.Viewport[2], place.Viewport[3]);
    glEnable(GL_SCISSOR_TEST);
    glScissor(place.Clip[0], place.Clip[1], place.Clip[2], place.Clip[3]);
}

void GraphicsDevice::SetViewport(int x, int y, int width, int height) {
    const int viewport[] = {x, y, width, height};
    m_Place.HasDepth |= !std::ranges::equal(viewport, m_Place.Viewport);
    std::ranges::copy(viewport, m_Place.Viewport);
    glViewport(x, y, width, height);
    SetClip(nullptr);
}

void GraphicsDevice::SetClip(const Rect* pixels) {
    const auto& [left, bottom, width, height] = m_Place.Viewport;
    int clip[] = {left, bottom, width, height};
    if (pixels) {
        // Pixels whose middle is inside.
        const auto edge = [](float at, int low, int high) {
            at = std::ceil(at - 0.5f);
            return !(at > static_cast<float>(low)) ? low : at > static_cast<float>(high) ? high : static_cast<int>(at);
        };
        clip[0] = edge(pixels->x, left, left + width);
        clip[1] = edge(pixels->y, bottom, bottom + height);
        clip[2] = std::max(edge(pixels->Right(), left, left + width) - clip[0], 0);
        clip[3] = std::max(edge(pixels->Top(), bottom, bottom + height) - clip[1], 0);
    }
    if (std::ranges::equal(clip, m_Place.Clip))
        return;
    std::ranges::copy(clip, m_Place.Clip);
    glScissor(clip[0], clip[1], clip[2], clip[3]);
}

void GraphicsDevice::Clear(const Color* color, bool depth) {
    GLbitfield what = 0;
    if (color) {
        glClearColor(color->r, color->g, color->b, color->a);
        if (m_State.ColorWrite != 1) {
            glColorMask(1, 1, 1, 1);
            m_State.ColorWrite = 1;
        }
        what |= GL_COLOR_BUFFER_BIT;
    }
    if (depth) {
        glDepthMask(1);
        m_State.DepthWrite = 1;
        glStencilMask(255);
        m_State.Stencil = -1;
        what |= GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT;
        m_Place.HasDepth = false;
    }
    if (what)
        glClear(what);
    m_Place.Target->m_NeedsResolve = true;
}

void GraphicsDevice::Discard(RenderTexture& texture) {
    glBindFramebuffer(GL_FRAMEBUFFER, texture.m_Framebuffer);
    constexpr GLenum what[] = {GL_COLOR_ATTACHMENT0, GL_DEPTH_STENCIL_ATTACHMENT};
    glInvalidateFramebuffer(GL_FRAMEBUFFER, 2, what);
    m_Place = {};
}

void GraphicsDevice::CopyPicture(RenderTexture& from, RenderTexture& to) {
    if (!Make(from) || !Make(to))
        return;
    Resolve(from);
    // Through the plain buffer of both; one with several samples a pixel can't be written to in this way.
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from.m_Framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to.m_Framebuffer);
    glDisable(GL_SCISSOR_TEST);
    glBlitFramebuffer(0, 0, from.m_Width, from.m_Height, 0, 0, to.m_Width, to.m_Height, GL_COLOR_BUFFER_BIT,
                      from.m_Width == to.m_Width && from.m_Height == to.m_Height ? GL_NEAREST : GL_LINEAR);
    to.m_NeedsResolve = false;
    m_Place = {};
}

void GraphicsDevice::CopyDepth(RenderTexture& from) {
    const int width = from.m_Width, height = from.m_Height;
    if (m_DepthWidth != width || m_DepthHeight != height) {
        glDeleteTextures(1, &m_DepthPicture);
        std::ranges::replace(m_BoundTextures, m_DepthPicture, 0u);
        glGenTextures(1, &m_DepthPicture);
        BindTexture(WorkUnit, m_DepthPicture);
        glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH24_STENCIL8, width, height);
        for (const GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
            glTexParameteri(GL_TEXTURE_2D, filter, GL_NEAREST);
        for (const GLenum wrap : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
            glTexParameteri(GL_TEXTURE_2D, wrap, GL_CLAMP_TO_EDGE);
        if (!m_DepthFramebuffer)
            glGenFramebuffers(1, &m_DepthFramebuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, m_DepthFramebuffer);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_TEXTURE_2D, m_DepthPicture, 0);
        m_DepthWidth = width;
        m_DepthHeight = height;
    }
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from.m_SampledFramebuffer ? from.m_SampledFramebuffer : from.m_Framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, m_DepthFramebuffer);
    glDisable(GL_SCISSOR_TEST);
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_DEPTH_BUFFER_BIT, GL_NEAREST);
    m_Place = {};
}

void GraphicsDevice::ReadPixels(RenderTexture& from, int x, int y, int width, int height, Color32* pixels) {
    Resolve(from);
    glBindFramebuffer(GL_FRAMEBUFFER, from.m_Framebuffer);
    glReadPixels(x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
    m_Place = {};
}

void GraphicsDevice::ShowOnWindow(RenderTexture& picture, int width, int height) {
    Resolve(picture);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, picture.m_Framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glDisable(GL_SCISSOR_TEST);
    glBlitFramebuffer(0, 0, picture.m_Width, picture.m_Height, 0, 0, width, height, GL_COLOR_BUFFER_BIT,
                      picture.m_Width == width && picture.m_Height == height ? GL_NEAREST : GL_LINEAR);
    m_Place = {};
}
