// The five methods of every wrapper.
#include <span>

#include "bridges/class_objects/members.h"
#include "bridges/class_objects/wrapper.h"
#include "object_model/gateways/gateways.h"
#include "object_model/object_ref.h"

namespace qv::wrappers {
namespace {

using vzob::VZOInterfacePtr;
using vzob::VZOValue;
using Inputs = std::span<VZOValue>;

constexpr const char* oneHandle = "handle scalar";

dqArray_tag* arrayIn(VZOValue input) { return static_cast<dqArray_tag*>(input.p); }
// Element 0 stands for the whole input, so a longer array counts as its first instance.
VZOInterfacePtr instanceIn(VZOValue input) { return omGetArrayElement(arrayIn(input), 0); }

// Turns the slot interface of the class object system into one call of resultFor, which gets its
// inputs as a span and returns one array or null. A subclass declares its signature in its
// constructor.
class Method : public vzob::VZOMethodBase {
protected:
    Method(vzob::VZONameID definingClass, const char* name, const char* description)
        : VZOMethodBase(definingClass, name, 0, description, vzob::VZOMethodSignature::createMethodSignature()) {}
    virtual dqArray_tag* resultFor(Inputs) = 0;  // null: no output

private:
    // nlhs is both input and output: the number of outputs asked for on entry, and 1 after a
    // result was stored. A call with nlhs 2, or without inputs, returns before outputs is touched.
    // With nlhs 0 the result is still stored and nlhs becomes 1; a null result leaves nlhs as it
    // came.
    void invoke(vzob::VZOClient*, int& nlhs, VZOValue* outputs, int nrhs, VZOValue* inputs) final {
        if (nlhs > 1 || nrhs < 1) return;
        // nrhs is at least 1 here, so resultFor may read inputs[0] without a test. Further inputs
        // need a test of the size.
        outputs[0].p = resultFor({inputs, static_cast<size_t>(nrhs)});
        if (outputs[0].p) nlhs = 1;
    }
};

class TraverseQBDMI : public Method {
public:
    using Traversal = QBInterface* (QBInterface::*)() const;
    TraverseQBDMI(vzob::VZONameID definingClass, const char* name, Traversal traversal)
        : Method(definingClass, name, "Returns the sibling of the given child."), traversal_(traversal) {
        getMethodSignature()->addNamedInput(oneHandle, "object");
        getMethodSignature()->addNamedInput(oneHandle, "child");
        getMethodSignature()->addNamedOutput(oneHandle, "output");
    }

private:
    // A wrapper whose object is gone gives a null node and ends as the empty array of arrayOf, so
    // the caller still gets an output.
    dqArray_tag* resultFor(Inputs inputs) override {
        QBInterface* node = getWrapperQBInterface(instanceIn(inputs[0]).get());
        return arrayOf(getQBInterfaceWrapper(node ? (node->*traversal_)() : nullptr));
    }
    Traversal traversal_;
};

class DoubleMI : public Method {
public:
    explicit DoubleMI(vzob::VZONameID definingClass)
        : Method(definingClass, "double", "The contents of the comment field should go here.") {
        getMethodSignature()->addNamedInput(oneHandle, "object");
        getMethodSignature()->addOutput("double scalar");
    }

private:
    // Extra inputs, or an instance without an object, give no output. While the conversion to
    // handles is off, wrapperToHandleDouble returns -1, and that becomes the result.
    dqArray_tag* resultFor(Inputs inputs) override {
        const VZOInterfacePtr wrapper = instanceIn(inputs[0]);
        return objectOf(wrapper.get()) && inputs.size() == 1 ? dqMakeDouble(wrapperToHandleDouble(wrapper.get()))
                                                             : nullptr;
    }
};

class isqvhandleMI : public Method {
public:
    explicit isqvhandleMI(vzob::VZONameID definingClass)
        : Method(definingClass, "isqvhandle", "Checks if it is a qv1 handle.") {
        getMethodSignature()->addInput("any");
        getMethodSignature()->setOpenInput();
        getMethodSignature()->addOutput("logical scalar");
    }

private:
    // One input asks whether it is a live object, a second one also asks for its type: a figure's
    // wrapper with "figure" compares the property "Type" with that text. A dead object or a third
    // input gives no output, not false.
    dqArray_tag* resultFor(Inputs inputs) override {
        GObject_tag* object = objectOf(instanceIn(inputs[0]).get());
        if (!object || !goIsLiveObject(object) || inputs.size() > 2) return nullptr;
        if (inputs.size() == 1) return dqCreateLogicalScalar(true);
        dqArray_tag *arguments[] = {arrayIn(inputs[0]), dqMakeText("Type")}, *type = nullptr;
        // Called like a host function, with one output and two inputs. If type is still null
        // afterwards, the answer is false.
        qvGet(1, &type, 2, arguments);
        return dqCreateLogicalScalar(type && utStrmatchi(textOf(type).c_str(), textOf(arrayIn(inputs[1])).c_str()));
    }
};

// Calls each method "createJavaSceneViewer" of the maker's class and returns the last result.
VZOInterfacePtr createViewer(VZOValue maker) {
    const VZOInterfacePtr instance = instanceIn(maker);
    VZOInterfacePtr viewer;
    if (!instance) return viewer;
    for (vzob::VZOIterator methods = instance->getClass()->findMethods("createJavaSceneViewer");
         methods.hasMoreElements();) {
        // invoke changes the count, so each call starts again with 1, a request for one output.
        int count = 1;
        VZOValue output;
        vzob::vzoiToMethod(methods.nextElement())->invoke(VZOGetPublicClient(), count, &output, 1, &maker);
        // The instance must be taken out before the array that holds it is released.
        viewer = instanceIn(output);
        dqReleaseArray(arrayIn(output));
    }
    return viewer;
}

// Both properties are set through slots. "Parent" expects an array, so the wrapper is packed into
// a temporary 1-by-1 array of class "handle", which is released after the last set.
void attachViewer(const VZOInterfacePtr& viewer, const VZOInterfacePtr& wrapper) {
    dqArray_tag* parent = omCreateVZOBMatrix(1, 1, "handle");
    omSetArrayElement(parent, 0, wrapper);
    viewer->setProperty(VZOGetPublicClient(), viewer->findProperty("Parent"), toSlot(parent));
    viewer->setProperty(VZOGetPublicClient(), viewer->findProperty("OpenGL"), toSlot(1));
    dqReleaseArray(parent);
}

class GetSceneViewerMI : public Method {
public:
    explicit GetSceneViewerMI(vzob::VZONameID definingClass)
        : Method(definingClass, "getSceneViewer", "Returns the scene viewer for graphics.") {
        getMethodSignature()->addNamedInput(oneHandle, "object");
        getMethodSignature()->addNamedInput(oneHandle, "object");
        getMethodSignature()->addNamedOutput(oneHandle, "object");
    }

private:
    // With one input this is a pure query, and the result is empty if the object has no viewer
    // yet. A second input is the maker from which a missing viewer is created. An instance that
    // cannot hold a viewer gives the empty array in both cases.
    dqArray_tag* resultFor(Inputs inputs) override {
        const VZOInterfacePtr wrapper = instanceIn(inputs[0]);
        if (!isSceneViewerContainer(wrapper)) return arrayOf({});
        const ObjectRef object(objectOf(wrapper.get()));
        VZOInterfacePtr viewer = goGetSceneViewerPtr(object.record());
        if (viewer || inputs.size() < 2) return arrayOf(viewer);
        viewer = createViewer(inputs[1]);
        // The object is tested again because createViewer has just run methods of the maker's
        // class, and these may have deleted it.
        if (!viewer || !object) return arrayOf({});
        // The viewer is stored before its properties are set, so code that runs during these sets
        // already finds it through the object, as does the next call of this method.
        goSetSceneViewerPtr(object.get(), viewer);
        attachViewer(viewer, wrapper);
        return arrayOf(viewer);
    }
};

}  // namespace

// The builder gets plain pointers, and nothing here deletes the methods. The two traversals differ
// in the member function they are given: "Left" leads to the first child, "Right" to the last.
void addMethods(vzob::VZOClassBuilder& builder) {
    const vzob::VZONameID name = builder.getName();
    builder.addMethod(new TraverseQBDMI(name, "getChildSiblingLeft", &QBInterface::getFirstDown));
    builder.addMethod(new TraverseQBDMI(name, "getChildSiblingRight", &QBInterface::getLastDown));
    builder.addMethod(new DoubleMI(name));
    builder.addMethod(new isqvhandleMI(name));
    builder.addMethod(new GetSceneViewerMI(name));
}

}  // namespace qv::wrappers
