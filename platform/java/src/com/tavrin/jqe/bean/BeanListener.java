package com.tavrin.jqe.bean;

import com.tavrin.qv.util.EventChannel;
import com.tavrin.qv.util.EventThread;
import java.awt.Component;
import java.lang.reflect.Array;
import java.lang.reflect.InvocationHandler;
import java.lang.reflect.Method;
import java.lang.reflect.Proxy;

/** Listens to one event of one bean, on whatever thread the bean fires it. */
final class BeanListener implements InvocationHandler {
    final int beanIndex, eventNumber, userEventType;

    private final Object bean, proxy;
    private final EventInfo event;
    private volatile boolean detached;

    BeanListener(BeanInstance instance, EventInfo event, int eventNumber, int userEventType) {
        this.event = event;
        this.eventNumber = eventNumber;
        this.userEventType = userEventType;
        bean = instance.bean;
        beanIndex = instance.index;
        Class<?> type = event.set.getListenerType();
        proxy = Proxy.newProxyInstance(type.getClassLoader(), new Class<?>[] {type}, this);
    }

    Object attach() throws ReflectiveOperationException {
        return callBean(event.set.getAddListenerMethod());
    }

    /** Never waits and never throws, because the graphics object may be in the middle of its deletion. */
    void detach() {
        detached = true;
        if (bean instanceof Component) {
            EventThread.post(this::removeFromBean);
        } else {
            removeFromBean();
        }
    }

    boolean isDetached() {
        return detached;
    }

    private void removeFromBean() {
        try {
            callBean(event.set.getRemoveListenerMethod());
        } catch (ReflectiveOperationException thrown) {
            EventChannel.sendWarning(thrown);
        }
    }

    private Object callBean(Method method) throws ReflectiveOperationException {
        method.trySetAccessible();
        return method.invoke(bean, proxy);
    }

    @Override
    public Object invoke(Object self, Method method, Object[] arguments) {
        if (method.getDeclaringClass() == Object.class) {
            // Without these a bean could not find the listener again to remove it.
            return switch (method.getName()) {
                case "equals" -> self == arguments[0];
                case "hashCode" -> System.identityHashCode(self);
                default -> "Listener for " + event.eventName;
            };
        }
        if (method.equals(event.method)) ZevraCallbackInterface.send(this, arguments != null ? arguments[0] : null);
        Class<?> result = method.getReturnType();
        return result.isPrimitive() && result != void.class ? Array.get(Array.newInstance(result, 1), 0) : null;
    }
}
